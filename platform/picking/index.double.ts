import { disk, files } from '../files/index.double';
import type { OpenPicture, OpenPictureFile, PickedFile, PickedPicture, Picking } from './types';

export type { OpenPicture, PickedFile, PickedPicture, PictureSide } from './types';

/** What a test's student chooses, and what the phone does with pictures. */
export const choices = {
  file: null as PickedFile | null,
  pictures: null as PickedPicture[] | null,
  camera: true,
  /** The size of every file that can be opened as a picture. */
  size: { width: 4000, height: 3000 },
  /** Runs before every step with a picture; throws to make it fail. */
  before: (_step: 'open' | 'resize' | 'save'): void => {},
  /** The bytes of a picture saved with this size and quality. */
  weigh: (picture: { width: number; height: number }, quality: number): number =>
    Math.round(picture.width * picture.height * quality * 0.1),
  /** Pictures that nobody has released. */
  held: 0,
  saved: [] as { uri: string; width: number; height: number; quality: number }[],
  reset() {
    choices.file = null;
    choices.pictures = null;
    choices.camera = true;
    choices.size = { width: 4000, height: 3000 };
    choices.before = () => {};
    choices.held = 0;
    choices.saved = [];
  },
};

export const picking: Picking = {
  pickFile: async () => choices.file,
  pickPictures: async () => choices.pictures,
  mayUseCamera: async () => choices.camera,
  takePicture: async () => choices.pictures?.slice(0, 1) ?? null,
};

function opened(size: { width: number; height: number }): OpenPicture {
  choices.held += 1;
  return {
    ...size,
    async resize(side) {
      choices.before('resize');
      const scale = 'width' in side ? side.width / size.width : side.height / size.height;
      return opened({ width: Math.round(size.width * scale), height: Math.round(size.height * scale) });
    },
    async saveJpeg(quality) {
      choices.before('save');
      const uri = `${files.cacheFolder}made-${choices.saved.length + 1}.jpg`;
      await files.write(uri, new Uint8Array(choices.weigh(size, quality)));
      choices.saved.push({ uri, ...size, quality });
      return uri;
    },
    release() {
      choices.held -= 1;
    },
  };
}

export const openPicture: OpenPictureFile = async (file) => {
  choices.before('open');
  const made = choices.saved.find(({ uri }) => uri === file);
  if (!made && !disk.files.has(file)) throw new Error(`No such file: ${file}`);
  return opened(made ?? choices.size);
};
