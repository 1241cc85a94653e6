import type { Sharing } from './types';

/** A test's share sheet: what was handed to it, and what it refuses. */
class SharingDouble implements Sharing {
  present = true;
  failure: Error | null = null;
  readonly shared: { file: string; mime: string; title: string }[] = [];

  reset() {
    this.present = true;
    this.failure = null;
    this.shared.length = 0;
  }
  ready = () => this.present;
  share = async (file: string, mime: string, title: string) => {
    if (this.failure) throw this.failure;
    this.shared.push({ file, mime, title });
  };
  open = this.share;
}

export const sharing = new SharingDouble();
