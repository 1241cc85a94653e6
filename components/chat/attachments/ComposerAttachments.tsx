import Animated, { FadeIn } from 'react-native-reanimated';
import { useStore } from '@/components/controls/useStore';
import { ComposerThumbnails } from '@/components/documents/ChatImages/ComposerThumbnails';
import { viewDocument } from '@/lib/documents/viewer/viewedDocument';
import { useChat } from '../ChatContext';
import { useAttachments } from './AttachmentsProvider';

/** The photos and files of the next message, over the text field. */
export function ComposerAttachments() {
  const items = useStore(useChat().composer.attachments);
  const { attachments, openPicture } = useAttachments();
  if (items.length === 0) return null;
  return (
    <Animated.View entering={FadeIn.duration(180)}>
      <ComposerThumbnails
        images={items}
        onRemove={(key) => void attachments.use(({ removeAttachment }) => removeAttachment(key))}
        onRetry={(key) => void attachments.use(({ askAboutFailed }) => askAboutFailed(key))}
        onOpen={openPicture}
        onOpenDocument={viewDocument}
      />
    </Animated.View>
  );
}
