import { useEffect } from 'react';
import { modeLedger, setAudioModeAsync } from '@/lib/recording/audioMode';
import { playTimerChime } from '@/lib/recording/timerChime';
import { isSummaryPlaying } from '@/lib/study/summaryPlaying';
import { chimeDecision, runChime } from '@/lib/timer/chime';
import { type FinishEvent, subscribeFinish } from '@/lib/timer/finishBus';
import { isSpeakActive } from '@/lib/voice/microphoneHold';
import { appState } from '@/platform/appState';

function chimeUnlessItDisturbs({ soundOn }: FinishEvent): void {
  const { inFlight, lastSetAt } = modeLedger;
  const decision = chimeDecision({
    soundOn,
    appOpen: appState.current() !== 'background',
    capturing: false, // the app has no recorder yet
    speakActive: isSpeakActive(),
    audioPlaying: isSummaryPlaying(),
    modeCallsInFlight: inFlight,
    msSinceModeCall: lastSetAt === null ? null : Date.now() - lastSetAt,
  });
  if (decision === 'chime') {
    void runChime({ ledger: modeLedger, setMode: setAudioModeAsync, play: playTimerChime });
  }
}

/** Sounds when a countdown ends in the open app. */
export function TimerChime() {
  useEffect(() => subscribeFinish(chimeUnlessItDisturbs), []);
  return null;
}
