import { useState } from 'react';
import { useStore } from '@/components/controls/useStore';
import { saveToDrive } from '@/lib/backend/google';
import { connectorStore } from '@/lib/connectors/connectorSettings';
import { googleStore } from '@/lib/connectors/online/googleStore';
import { showDriveSave } from '@/lib/connectors/online/onlineWords';
import { exportOf, type SavableItem, saveKey } from '@/lib/connectors/saves/savedAnswers';
import { FormatSheet } from './FormatSheet';
import { SaveButton, saveCopy, useKnownStatus } from './SaveButton';

export function DriveSaveButton(item: SavableItem) {
  const status = useKnownStatus(googleStore);
  const { driveSaved } = useStore(connectorStore);
  const [choosing, choose] = useState(false);
  const key = saveKey(item);
  if (key === null || !showDriveSave(status)) return null;
  return (
    <>
      <SaveButton
        service="drive"
        saved={driveSaved[key]}
        lost={!status?.drive.connected}
        onSave={() => choose(true)}
      />
      <FormatSheet
        open={choosing}
        onClose={() => choose(false)}
        onSave={(format) => saveCopy('driveSaved', key, () => saveToDrive({ ...exportOf(item), format }))}
      />
    </>
  );
}
