import { Asset } from 'expo-asset';
import type { PageTemplate } from './types';

const templates: Readonly<Record<PageTemplate, number>> = {
  pdf: require('../../web/built/pdf.html'),
  pdfPictures: require('../../web/built/pdf-pictures.html'),
};

export const templateAsset = (name: PageTemplate): Asset => Asset.fromModule(templates[name]);
