export { KEPT_NOWHERE } from './index.web';
