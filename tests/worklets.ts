import type { Page } from '@playwright/test';

export interface WorkletFault {
  /** The start of the function's code: enough to find it. */
  worklet: string;
  name: string;
  fault: 'calls a function that is no worklet' | 'uses a value that stands below it';
}

/**
 * Functions that gestures and animations run every frame live in a world of their own on a phone: they reach only
 * functions marked like them, and only values that were there when they were made. In a browser there is one world, and
 * the same code simply works. This watches each such function as it is made and tells what would fail on a phone.
 */
export async function watchWorklets(page: Page): Promise<WorkletFault[]> {
  const faults: WorkletFault[] = [];
  await page.exposeFunction('reportWorkletFault', (fault: WorkletFault) => faults.push(fault));
  await page.addInitScript(() => {
    const report = (window as unknown as { reportWorkletFault(fault: WorkletFault): void })
      .reportWorkletFault;
    const waiting = new Map<object, Record<string, unknown>>();
    // The libraries' own functions are built differently for phones, and so is the way back from a worklet.
    const ofLibrary = /^(async )?function (\w+_)?reactNative(Reanimated|GestureHandler|Worklets)_/;
    const reachable = new Set(['scheduleOnRN']);
    const look = (made: object, code: string) => {
      const closure = waiting.get(made) ?? {};
      waiting.delete(made);
      if (ofLibrary.test(code)) return;
      for (const [name, value] of Object.entries(closure)) {
        if (reachable.has(name)) continue;
        const called = new RegExp(`(^|[^.\\w$])${name.replace(/\$/g, '\\$')}\\s*\\(`).test(code);
        const worklet = code.slice(0, 160);
        if (value === undefined && called)
          report({ worklet, name, fault: 'uses a value that stands below it' });
        else if (called && typeof value === 'function' && !('__workletHash' in value)) {
          report({ worklet, name, fault: 'calls a function that is no worklet' });
        }
      }
    };
    const keep = (made: object, name: string, value: unknown) =>
      Object.defineProperty(made, name, { value, writable: true, configurable: true, enumerable: false });
    Object.defineProperty(Function.prototype, '__closure', {
      configurable: true,
      set(value) {
        waiting.set(this, value);
        keep(this, '__closure', value);
      },
    });
    Object.defineProperty(Function.prototype, '__initData', {
      configurable: true,
      set(value) {
        keep(this, '__initData', value);
        if (typeof value?.code === 'string') look(this, value.code);
      },
    });
  });
  return faults;
}
