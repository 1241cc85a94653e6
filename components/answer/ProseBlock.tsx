import { memo } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { columnCount, isChronology } from '@/lib/answer/prose/chronology';
import type { MarkdownNode } from '@/lib/answer/prose/markdownTree';
import { useAnswerLook } from './answerLook';
import { type ProseKind, ProseText } from './ProseText';
import { CodeBlock } from './widgets/CodeBlock';
import { ItemSaves } from './widgets/ItemSaves';
import {
  TABLE_CELL_PAD,
  TABLE_CELL_ROOM,
  TABLE_COLUMN,
  TABLE_COLUMN_MAX,
  TableScroller,
} from './widgets/TableScroller';
import { Timeline } from './widgets/Timeline';

/**
 * An element of an answer's prose with everything in it. The tree keeps what hasn't changed, so a growing answer draws
 * only its last elements again.
 */
export const ProseBlock = memo(function ProseBlock({ node }: { node: MarkdownNode }) {
  const { styles, palette } = useAnswerLook();
  const { type, content = '', children = [], attributes } = node;
  switch (type) {
    case 'paragraph':
    case 'heading1':
    case 'heading2':
    case 'heading3':
    case 'heading4':
    case 'heading5':
    case 'heading6':
      return <Words of={node} kind={type} />;
    case 'textgroup':
      return <ProseText group={node} kind="list_item" />;
    case 'bullet_list':
    case 'ordered_list':
      return <List list={node} />;
    case 'blockquote':
      return (
        <View style={styles.blockquote}>
          <ProseBlocks nodes={children} />
        </View>
      );
    case 'hr':
      return <View style={styles.hr} />;
    case 'fence':
      return <CodeBlock code={content} info={node.sourceInfo} palette={palette} />;
    case 'table':
      return isChronology(node) ? (
        <>
          <Timeline table={node} />
          <ItemSaves kind="timeline" item={node} />
        </>
      ) : (
        <TableScroller columns={columnCount(node)}>
          <ProseBlocks nodes={children} />
        </TableScroller>
      );
    case 'thead':
    case 'tbody':
      return <ProseBlocks nodes={children} />;
    case 'tr':
      return (
        <View style={styles.tr}>
          <ProseBlocks nodes={children} />
        </View>
      );
    case 'th':
    case 'td':
      return (
        <View style={[layout.cell, type === 'th' && layout.headCell]}>
          <Words of={node} kind={type} align={attributes?.align} room={TABLE_CELL_ROOM} />
        </View>
      );
    default:
      return null;
  }
});

export const ProseBlocks = ({ nodes }: { nodes: readonly MarkdownNode[] }) =>
  nodes.map((node) => <ProseBlock key={node.key} node={node} />);

type WordsProps = { of: MarkdownNode; kind: ProseKind; align?: 'left' | 'center' | 'right'; room?: number };

const Words = ({ of, ...look }: WordsProps) =>
  of.children?.[0] && <ProseText group={of.children[0]} {...look} />;

/** A digit's width, as a part of the font size. */
const DIGIT = 0.62;

function List({ list }: { list: MarkdownNode }) {
  const { styles } = useAnswerLook();
  const ordered = list.type === 'ordered_list';
  const items = list.children ?? [];
  const markStyle = ordered ? styles.ordered_list_icon : styles.bullet_list_icon;
  // Numbers stand flush right, as in a book: the texts of the ninth and the tenth item begin at one line.
  const letters = Math.max(...items.map((item) => item.attributes?.mark?.length ?? 0));
  const width = ordered ? (letters - 0.5) * DIGIT * markStyle.fontSize : undefined;
  return (
    <View style={ordered ? styles.ordered_list : styles.bullet_list} role="list">
      {items.map((item) => (
        <ListItem key={item.key} item={item} markWidth={width} />
      ))}
    </View>
  );
}

const ListItem = memo(function ListItem({ item, markWidth }: { item: MarkdownNode; markWidth?: number }) {
  const { styles } = useAnswerLook();
  return (
    <View style={layout.item} role="listitem">
      <Text
        // A screen reader would stop at every dot; a number is worth hearing.
        aria-hidden={!markWidth}
        style={[
          markWidth ? styles.ordered_list_icon : styles.bullet_list_icon,
          markWidth ? [layout.number, { minWidth: markWidth }] : undefined,
        ]}
      >
        {item.attributes?.mark}
      </Text>
      <View style={layout.itemText}>
        <ProseBlocks nodes={item.children ?? []} />
      </View>
    </View>
  );
});

const layout = StyleSheet.create({
  // A tall formula lowers the first line of its item, and the mark goes with it.
  item: { flexDirection: 'row', alignItems: 'baseline', marginVertical: 4 },
  itemText: { flex: 1 },
  number: { textAlign: 'right', fontVariant: ['tabular-nums'] },
  cell: {
    width: TABLE_COLUMN,
    maxWidth: TABLE_COLUMN_MAX,
    flexGrow: 1,
    flexShrink: 0,
    paddingHorizontal: TABLE_CELL_PAD,
    paddingVertical: 8,
  },
  // A short heading stands just above its column, also beside a longer one.
  headCell: { justifyContent: 'flex-end' },
});
