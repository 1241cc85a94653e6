import type { StudentData } from './records';
import type { Service } from './service';

/** One request of a signed-in student, as the families of calls see it. */
export interface Call {
  service: Service;
  student: StudentData;
  /** The parts of the path that the route names with a colon. */
  params: Record<string, string>;
  query: URLSearchParams;
  body: unknown;
}

/** What a call answers is sent as JSON, unless it is a `Reply`. */
export type Answer = (call: Call) => unknown;

/**
 * "METHOD /path/:id" → answer. The first route that fits is taken, so a route with a fixed word stands above one
 * that has a parameter in the same place.
 */
export type Calls = Record<string, Answer>;

/** An answer that isn't plain JSON with status 200. */
export class Reply {
  constructor(
    readonly status: number,
    readonly headers: Record<string, string>,
    /** Pieces are sent as they come. An error thrown in between cuts the connection, as a lost network would. */
    readonly body: string | Uint8Array | AsyncIterable<Uint8Array>,
  ) {}
}

/** Thrown by any call that has to say no. A text is sent as `{"detail": text}`. */
export class Refusal extends Error {
  readonly body: unknown;

  constructor(
    readonly status: number,
    body: string | object,
  ) {
    super(typeof body === 'string' ? body : JSON.stringify(body));
    this.body = typeof body === 'string' ? { detail: body } : body;
  }
}

export interface Route {
  method: string;
  pattern: RegExp;
  names: string[];
  answer: Answer;
}

export function routesOf(...families: Calls[]): Route[] {
  return families.flatMap((family) =>
    Object.entries(family).map(([route, answer]) => {
      const [method = '', path = ''] = route.split(' ');
      const names = [...path.matchAll(/:(\w+)/g)].map((found) => found[1] ?? '');
      return { method, names, answer, pattern: new RegExp(`^${path.replace(/:\w+/g, '([^/]+)')}$`) };
    }),
  );
}

export function findRoute(routes: Route[], method: string, path: string) {
  let pathIsKnown = false;
  for (const route of routes) {
    const found = route.pattern.exec(path);
    if (!found) continue;
    if (route.method !== method) {
      pathIsKnown = true;
      continue;
    }
    const params: Record<string, string> = {};
    for (const [index, name] of route.names.entries())
      params[name] = decodeURIComponent(found[index + 1] ?? '');
    return { answer: route.answer, params };
  }
  throw pathIsKnown
    ? new Refusal(405, `This address doesn't take ${method}.`)
    : new Refusal(404, "The development backend doesn't have this call.");
}
