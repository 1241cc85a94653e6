export const screen = { shorterSide: 412, lockedTo: null as 'portrait' | 'free' | null };

export const orientationLock = () => ({
  lock: async (to: 'portrait' | 'free') => {
    screen.lockedTo = to;
  },
});

export const shorterScreenSide = (): number => screen.shorterSide;
