export { textOfReply } from './index.web';
