import type { Calls } from './calls';

export const buildCalls: Calls = {
  // No newer test build than the one that is running.
  'GET /beta/latest': ({ service }) => ({ version_code: 1, version: '0.1.0', url: service.url }),
};
