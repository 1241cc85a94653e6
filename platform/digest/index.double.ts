// Node.js has what browsers have.
export * from './index.web';
