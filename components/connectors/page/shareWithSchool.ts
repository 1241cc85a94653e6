import { Share } from 'react-native';
import { adminShareMessage } from '@/lib/connectors/classroom/classroom';

/** Hands the student the words that ask a school to allow the app. */
export function shareWithSchool(): void {
  // Whoever closes the share sheet has decided so.
  Share.share({ message: adminShareMessage() }).catch(() => {});
}
