import { memo, useMemo } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useLanguageUpdates } from '@/components/start/LanguageProvider';
import { useTheme } from '@/components/theme/ThemeProvider';
import { t } from '@/i18n';
import { splitPlotBody } from '@/lib/answer/blocks/answerBlocks';
import { failedPart, isSceneBody } from '@/lib/answer/figures/plotScenes';
import { figureFromMany, figureFromSingle, PLOT_MIN_H } from '@/lib/answer/figures/plotWindow';
import { formatExpression } from '@/lib/answer/formulas/expressionTex';
import { graphQuote } from '@/lib/chat/composer/quotes';
import { Askable } from '../AskQuolo';
import type { AnswerWidgetProps } from '../widgetProps';
import { figureStyles } from './figureStyles';
import { PlotFigure } from './PlotFigure';
import { PlotLegend, SceneLegend } from './PlotLegend';
import { SceneFigure } from './SceneFigure';
import { PlotLabel, TexLabel } from './TexLabel';
import { useGraphHint } from './useGraphHint';
import { usePlot, usePlots, useScene } from './usePlotReply';

/** A graph that can be held, to ask about it. */
export const AskablePlot = ({ segment: { expr } }: AnswerWidgetProps<'plot'>) => (
  <Askable kind="graph" quote={graphQuote(expr)}>
    <PlotSegment expr={expr} />
  </Askable>
);

/** The graph of what a block's text describes. */
export const PlotSegment = memo(function PlotSegment({ expr }: { expr: string }) {
  useLanguageUpdates();
  const expressions = useMemo(() => splitPlotBody(expr), [expr]);
  const [first = expr, ...others] = expressions;
  return (
    <View style={figureStyles.block}>
      {isSceneBody(expr) ? (
        <ScenePlot body={expr} />
      ) : others.length > 0 ? (
        <ManyPlot expressions={expressions} />
      ) : (
        <SinglePlot expression={first} />
      )}
    </View>
  );
});

const Placeholder = () => <View style={[figureStyles.narrow, styles.placeholder]} />;

function SinglePlot({ expression }: { expression: string }) {
  const reply = usePlot(expression);
  const model = useMemo(() => (reply.status === 'ok' ? figureFromSingle(reply.payload) : null), [reply]);
  return (
    <>
      <View
        style={styles.caption}
        accessible
        role="img"
        aria-label={formatExpression(expression)}
        accessibilityHint={useGraphHint()}
      >
        <PlotLabel expr={expression} />
      </View>
      {reply.status === 'loading' && <Placeholder />}
      {model && <PlotFigure model={model} />}
    </>
  );
}

function ManyPlot({ expressions }: { expressions: readonly string[] }) {
  const reply = usePlots(expressions);
  const model = useMemo(() => (reply.status === 'ok' ? figureFromMany(reply.payload) : null), [reply]);
  return (
    <>
      {reply.status === 'loading' && <Placeholder />}
      {model && <PlotFigure model={model} />}
      <View style={figureStyles.narrow}>
        <PlotLegend expressions={expressions} />
      </View>
    </>
  );
}

function ScenePlot({ body }: { body: string }) {
  const reply = useScene(body);
  if (reply.status === 'loading') return <Placeholder />;
  if (reply.status === 'error') {
    return (
      <View style={figureStyles.narrow}>
        <Note words={t('plot.failed_all')} />
      </View>
    );
  }
  const scene = reply.payload;
  return (
    <>
      {scene.objects.length > 0 && <SceneFigure payload={scene} />}
      <View style={figureStyles.narrow}>
        <SceneLegend scene={scene} />
        {scene.errors.map(({ source }, place) => (
          <SceneNote key={String(place)} source={source} />
        ))}
      </View>
    </>
  );
}

/** Names a part of a scene that couldn't be drawn. */
function SceneNote({ source }: { source: string }) {
  const part = failedPart(source);
  if ('words' in part) return <Note words={t('plot.failed_part') + part.words} />;
  return (
    <View style={styles.note}>
      <Note words={t('plot.failed_part')} />
      <TexLabel tex={part.tex} fallback={t('plot.part.one')} />
    </View>
  );
}

function Note({ words }: { words: string }) {
  const { theme } = useTheme();
  return <Text style={[styles.words, { color: theme.FIGURE_INK }]}>{words}</Text>;
}

const styles = StyleSheet.create({
  placeholder: { height: PLOT_MIN_H },
  caption: { alignItems: 'center', marginBottom: 8 },
  note: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center' },
  words: { marginTop: 4, fontSize: 13, lineHeight: 20 },
});
