import { exportApp } from './export';

process.exit(await exportApp('web'));
