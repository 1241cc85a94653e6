import { memo, type ReactNode } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { Glyph } from '@/components/controls/Glyph';
import { useLanguageUpdates } from '@/components/start/LanguageProvider';
import { useOpenScreen } from '@/components/start/useOpenScreen';
import { useEasyBackground } from '@/components/theme/easyReading';
import { useTheme } from '@/components/theme/ThemeProvider';
import { t } from '@/i18n';
import { CARDS_UNTITLED } from '@/lib/answer/blocks/flashcards';
import {
  cardsCardLine,
  PRACTICE_CARD,
  practiceCardColours,
  quizCardLine,
} from '@/lib/answer/blocks/practiceCards';
import { QUIZ_UNREADABLE, QUIZ_UNTITLED } from '@/lib/answer/blocks/quizzes';
import type { WidgetNeighbours } from '@/lib/answer/widgetNeighbours';
import { cardsHandoff, quizHandoff } from '@/lib/study/handoff';
import { raisedCard, raisedCardStyle } from '@/lib/theme/raisedCards';
import type { AnswerWidgetProps } from '../widgetProps';
import { ItemSaves } from './ItemSaves';

/** A set of flashcards in an answer, to be opened. */
export const CardsSegment = memo(function CardsSegment({ segment, ...seat }: AnswerWidgetProps<'cards'>) {
  const { set } = segment;
  useLanguageUpdates();
  const openScreen = useOpenScreen();
  const title = set.title ?? CARDS_UNTITLED();
  const line = cardsCardLine(set.cards.length);
  return (
    <Seat {...seat}>
      <PracticeCard
        kind="cards"
        title={title}
        line={line}
        label={`${title}, ${line}`}
        onPress={() => openScreen(`/cards?token=${encodeURIComponent(cardsHandoff.put(set))}`)}
      />
      <ItemSaves kind="cards" item={segment} />
    </Seat>
  );
});

/** A quiz in an answer, to be opened. */
export const QuizSegment = memo(function QuizSegment({
  segment: { quiz },
  ...seat
}: AnswerWidgetProps<'quiz'>) {
  useLanguageUpdates();
  const { theme } = useTheme();
  const openScreen = useOpenScreen();
  if (!quiz) {
    return (
      <Seat {...seat}>
        <Text style={[styles.unreadable, { color: theme.MODAL_SUBTEXT }]}>{QUIZ_UNREADABLE()}</Text>
      </Seat>
    );
  }
  const title = quiz.title ?? QUIZ_UNTITLED();
  const line = quizCardLine(quiz.questions.length);
  return (
    <Seat {...seat}>
      <PracticeCard
        kind="quiz"
        title={title}
        line={line}
        label={t('hub.quiz_a11y', { title, meta: line })}
        onPress={() => openScreen(`/quiz?token=${encodeURIComponent(quizHandoff.put(quiz))}`)}
      />
    </Seat>
  );
});

const { marginTop } = PRACTICE_CARD;

const Seat = ({
  top = marginTop,
  bottom = marginTop,
  children,
}: WidgetNeighbours & { children: ReactNode }) => (
  <View style={[styles.seat, { marginTop: top, marginBottom: bottom }]}>{children}</View>
);

interface PracticeCardProps {
  kind: 'cards' | 'quiz';
  title: string;
  /** How much there is to do. */
  line: string;
  label: string;
  onPress: () => void;
}

function PracticeCard({ kind, title, line, label, onPress }: PracticeCardProps) {
  const { resolved } = useTheme();
  const colours = raisedCard(resolved, useEasyBackground());
  const { circle, glyph } = practiceCardColours(kind, resolved);
  return (
    <Pressable
      role="button"
      aria-label={label}
      onPress={onPress}
      style={({ pressed }) => [styles.card, raisedCardStyle(colours), pressed && styles.pressed]}
    >
      <View style={[styles.icon, { backgroundColor: circle }]}>
        <Glyph name={kind === 'quiz' ? 'checklist' : 'layers'} size={PRACTICE_CARD.glyph} color={glyph} />
      </View>
      <View style={styles.words}>
        <Text style={[styles.title, { color: colours.ink }]} numberOfLines={2}>
          {title}
        </Text>
        <Text style={[styles.line, { color: colours.sub }]}>{line}</Text>
      </View>
      <Glyph name="chevron-right" size={20} color={colours.sub} />
    </Pressable>
  );
}

const styles = StyleSheet.create({
  seat: { width: '100%' },
  card: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: PRACTICE_CARD.gap,
    paddingVertical: PRACTICE_CARD.padY,
    paddingLeft: PRACTICE_CARD.padLeft,
    paddingRight: PRACTICE_CARD.padRight,
    borderRadius: PRACTICE_CARD.radius,
    borderCurve: 'continuous',
  },
  pressed: { opacity: 0.7 },
  icon: {
    width: PRACTICE_CARD.icon,
    height: PRACTICE_CARD.icon,
    borderRadius: PRACTICE_CARD.icon / 2,
    alignItems: 'center',
    justifyContent: 'center',
  },
  words: { flex: 1, gap: 2 },
  title: { fontSize: PRACTICE_CARD.title, fontWeight: '700', letterSpacing: -0.2 },
  line: { fontSize: PRACTICE_CARD.sub },
  unreadable: { fontSize: 15, fontStyle: 'italic' },
});
