import { type Calls, Refusal } from './calls';

/** What this backend doesn't have. */
export const notBuiltCalls: Calls = {
  // No newer test build than the one that is running.
  'GET /beta/latest': ({ service }) => ({ version_code: 1, version: '0.1.0', url: service.url }),

  'POST /recordings/:recordingId/audio-summary': missing('Audio summaries'),
};

function missing(what: string) {
  return () => {
    throw new Refusal(404, `${what}: the development backend doesn't have this yet.`);
  };
}
