import { Image, type ImageProps } from 'react-native';
import { type AuthorisedSource, useAuthorisedPicture } from '@/platform/authorisedPictures';

interface AuthorisedImageProps extends Pick<ImageProps, 'style' | 'resizeMode'> {
  source: AuthorisedSource;
  /** The picture was refused or can't be drawn. May be reported more than once. */
  onError?: () => void;
}

/** A picture that the backend gives to its owner only. Says nothing to a screen reader. */
export function AuthorisedImage({ source, onError, ...look }: AuthorisedImageProps) {
  const picture = useAuthorisedPicture(source, onError);
  return <Image {...look} accessible={false} source={picture ?? undefined} onError={onError} />;
}
