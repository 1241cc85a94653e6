import { useEffect, useState, useSyncExternalStore } from 'react';
import { useRecorder, useRecorderStore } from '@/components/recording/RecorderProvider';
import { recordingHoldsMic } from '@/lib/recording/capture/recordingInChat';
import { createSummaryPlayer, type SummaryPlayer } from '@/lib/study/summaryPlayer';
import { isSpeakActive, subscribeSpeakActivity } from '@/lib/voice/microphoneHold';
import { reader } from '@/lib/voice/reader';
import type { PlayerStatus } from '@/platform/audio';

interface PlayedSummary {
  player: SummaryPlayer | null;
  status: PlayerStatus | null;
  /** The summary's sound has been found. */
  ready: boolean;
  /** Plays, or pauses. */
  toggle: () => void;
}

/**
 * Plays a spoken summary for as long as its control is shown. `source` names the summary; null while there is none.
 * `find` asks the backend where its sound is.
 */
export function useSummaryPlayer(
  source: string | null,
  find: () => Promise<string>,
  { alone }: { alone: boolean },
): PlayedSummary {
  const recorder = useRecorderStore();
  const [player, setPlayer] = useState<SummaryPlayer | null>(null);
  const [ready, setReady] = useState(false);

  useEffect(() => {
    const made = createSummaryPlayer(
      {
        capturing: () => recordingHoldsMic(recorder.get().phase),
        lesson: recorder.get().transport,
      },
      { alone },
    );
    setPlayer(made);
    return () => made.release();
  }, [recorder, alone]);

  // biome-ignore lint/correctness/useExhaustiveDependencies(find): the source names what it finds
  useEffect(() => {
    setReady(false);
    player?.load(null);
    if (!player || source === null) return;
    let wanted = true;
    find().then(
      (address) => {
        if (!wanted) return;
        player.load(address);
        setReady(true);
      },
      () => {}, // the control stays as it is until the summary is shown again
    );
    return () => {
      wanted = false;
    };
  }, [player, source]);

  const speaking = useSyncExternalStore(subscribeSpeakActivity, isSpeakActive);
  const capturing = useRecorder(({ phase }) => recordingHoldsMic(phase));
  const lessonPlays = useRecorder(({ status }) => status.playing);
  const reading = useSyncExternalStore(reader.subscribe, () => reader.get().status === 'playing');
  useEffect(() => {
    // Also one that doesn't play yet: its sound may still be loading.
    if (speaking || capturing || lessonPlays || reading) player?.pause();
  }, [speaking, capturing, lessonPlays, reading, player]);

  const status = useSyncExternalStore(player?.subscribe ?? noListener, () => player?.get() ?? null);
  return {
    player,
    status,
    ready,
    toggle: () => (player?.get().playing ? player.pause() : void player?.start()),
  };
}

const noListener = () => () => {};
