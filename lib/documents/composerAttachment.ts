import type { DocumentKind, Resource } from '@/lib/backend/materials';

/** A picture as the phone hands it over, or as it was made ready for sending. */
export interface PickedPhoto {
  uri: string;
  /** In pixels. */
  width: number;
  height: number;
  mime: string | null;
  sizeBytes: number | null;
  /** A small copy, which only pictures made ready for sending have. */
  thumbUri?: string | null;
}

export interface AttachFailure {
  step: 'read' | 'resize' | 'convert' | 'upload';
  /** One line for diagnosis, not for the student. */
  reason: string;
  /** The picture that failed at its upload, so that another try needn't make it again. */
  prepared?: PickedPhoto;
}

/** A photo or document that waits in the composer to be sent with a message. */
export interface ComposerAttachment {
  key: string;
  /** The local file. */
  uri: string;
  /** In pixels; 0 for documents. */
  width: number;
  height: number;
  state: 'uploading' | 'failed' | 'ready';
  /** The backend's id, which every ready attachment has. */
  attachmentId: number | null;
  /** A small local picture. */
  thumbUri?: string;
  /** The upload waits for a connection. */
  waiting?: boolean;
  failure?: AttachFailure;
  /** Only documents have it. */
  document?: {
    name: string;
    /** The material of the topic that the document becomes, as soon as it is known. */
    resourceId: number | null;
    /** When the backend was first asked for a material, in milliseconds: it may have made one without its reply arriving. */
    triedAt?: number;
    kind?: DocumentKind;
    /** Bytes, while it uploads. */
    sent?: number;
    total?: number;
    /** The material as the backend last listed it. */
    row?: Resource;
  };
}
