import { createAudioPlaylist } from 'expo-audio';
import type { Playlist, PlaylistStatus } from './types';

export type { Playlist, PlaylistStatus } from './types';

export function createPlaylist(intervalMs: number): Playlist {
  const phone = createAudioPlaylist({ updateInterval: intervalMs, loop: 'none' });
  // Not `currentStatus`, which calls a list that has played to its end a loaded one.
  const status = (): PlaylistStatus => ({
    playing: phone.playing,
    buffering: phone.isBuffering,
    loaded: phone.isLoaded,
    currentIndex: phone.currentIndex,
    trackCount: phone.trackCount,
  });
  return {
    add: (file) => phone.add({ uri: file }),
    play: () => phone.play(),
    skipTo: (index) => phone.skipTo(index),
    clear: () => phone.clear(),
    status,
    onStatus(listener) {
      phone.addListener('playlistStatusUpdate', ({ playing, currentIndex, trackCount, didJustFinish }) =>
        // A list that is cleared ends as well.
        listener({ ...status(), playing, currentIndex, trackCount }, didJustFinish && trackCount > 0),
      );
    },
    release() {
      phone.removeAllListeners('playlistStatusUpdate');
      phone.clear();
      phone.destroy();
      phone.release();
    },
  };
}
