export { KEPT_NOWHERE, textOfReply } from './index.web';
