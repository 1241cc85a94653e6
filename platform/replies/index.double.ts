export { bytesOfReply, KEPT_NOWHERE, textOfReply } from './index.web';
