import { startBackend } from '../dev-backend';
import { startBundler } from './bundler';

const PORT = Number(process.env.PORT ?? 4600);
const BUNDLER_PORT = Number(process.env.BUNDLER_PORT ?? PORT + 1);

console.log('Starting Quolo… the first page takes a moment to build.');
const site = await startBundler(BUNDLER_PORT, 'ignore');
const backend = await startBackend({ port: PORT, site, data: '.quolo', seed: 'demo' });

console.log(`
  Quolo is here:  ${backend.url}

  Sign in as the demo student:  demo@quolo.app  ·  quolo-demo
  Mails to new accounts (confirmation, reset code):  ${backend.url}/dev/mails

  Ctrl+C ends it. What you do is kept in .quolo/ until you delete that folder.
`);
