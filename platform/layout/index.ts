/** Phones measure their views while they lay them out. */
export function measureLightly(): void {}
