export const headphones = { unplug(): void {} };

export function onHeadphonesGone(listener: () => void): void {
  headphones.unplug = listener;
}
