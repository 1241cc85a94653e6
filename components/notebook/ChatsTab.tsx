import { Pressable, StyleSheet, Text, View } from 'react-native';
import { Glyph } from '@/components/controls/Glyph';
import { useTheme } from '@/components/theme/ThemeProvider';
import { t } from '@/i18n';
import { relativeTime } from '@/i18n/dates';
import type { Conversation } from '@/lib/backend/threads';
import {
  chatStamp,
  chatSubLine,
  newChatColours,
  newChatDots,
  newChatLine,
  showsChatsHint,
  UNTITLED_CHAT,
  yourChatsLabel,
} from '@/lib/notebook/chats';
import { chatsUseCount } from '@/lib/notebook/materials';
import { CHAT_MENU_DELETE, CHAT_MENU_RENAME, CHAT_ROW_MENU } from '@/lib/notebook/rowMenus';
import { NOTEBOOK } from '@/lib/notebook/sheetMeasures';
import { materialsSlotState } from '@/lib/notebook/tabs';
import { GlyphTile, LeadTile } from './LeadTile';
import { MoreButton } from './MoreButton';
import { useNotebook } from './NotebookContext';
import { EmptyLine, ListSlot, SectionLabel } from './TabParts';

export function ChatsTab() {
  const { notebook, state, lists } = useNotebook();
  const { threads } = lists;
  const { loading, error } = state.readings.chats;
  return (
    <>
      <NewChatCard />
      <ListSlot
        slot={materialsSlotState(loading, error, state.threads !== null)}
        onRetry={() => void notebook.loadChats()}
      >
        {threads.length === 0 ? (
          <EmptyLine text={t('hub.empty_chats')} />
        ) : (
          <>
            <SectionLabel apart label={yourChatsLabel(threads.length)} />
            <View role="list">
              {threads.map((thread) => (
                <ChatRow key={thread.id} thread={thread} />
              ))}
            </View>
            {showsChatsHint(threads.length) && <HintCard />}
          </>
        )}
      </ListSlot>
    </>
  );
}

function NewChatCard() {
  const { lists, startNewChat } = useNotebook();
  const { theme, resolved } = useTheme();
  const { fill, circle, label, sub } = newChatColours(theme, resolved);
  const known = lists.counts.materials !== null;
  const line = newChatLine(known ? chatsUseCount(lists.materials) : null);
  const dots = known ? newChatDots(lists.materials, theme, resolved) : [];
  const { dot, dotRing, circle: size } = NOTEBOOK.newChat;
  return (
    <Pressable
      role="button"
      aria-label={`${t('notebook.new_chat')}. ${line}`}
      onPress={startNewChat}
      style={({ pressed }) => [styles.newChat, { backgroundColor: fill }, pressed && styles.pressed]}
    >
      <View
        style={[styles.plus, { width: size, height: size, borderRadius: size / 2, backgroundColor: circle }]}
      >
        <Glyph name="plus" size={22} color={label} />
      </View>
      <View style={styles.words}>
        <Text style={[styles.newChatTitle, { color: label }]}>{t('notebook.new_chat')}</Text>
        <Text style={[styles.newChatLine, { color: sub }]}>{line}</Text>
      </View>
      {dots.length > 0 && (
        <View style={styles.dots}>
          {dots.map((lead, index) => (
            <View
              key={lead.glyph}
              style={[styles.dot, index > 0 && styles.dotOver, { borderColor: fill, backgroundColor: fill }]}
            >
              <LeadTile lead={lead} size={dot} radius={dot / 2} glyphSize={dot / 2 + dotRing / 2} />
            </View>
          ))}
        </View>
      )}
    </Pressable>
  );
}

function ChatRow({ thread }: { thread: Conversation }) {
  const { look, now, openId, deletingId, selectChat, renameChat, deleteChat } = useNotebook();
  const { tile, tileRadius } = NOTEBOOK.chatRow;
  const isOpen = thread.id === openId;
  const title = thread.title ?? UNTITLED_CHAT();
  return (
    <View role="listitem" style={styles.row}>
      <Pressable
        role="button"
        aria-label={title}
        aria-selected={isOpen}
        onPress={() => selectChat(thread.id)}
        style={({ pressed }) => [styles.chat, pressed && { backgroundColor: look.hintFill }]}
      >
        <GlyphTile glyph="message-square" {...look.chatTile} size={tile} radius={tileRadius} glyphSize={19} />
        <View style={styles.words}>
          <View style={styles.titleLine}>
            <Text numberOfLines={1} style={[styles.title, { color: look.ink }]}>
              {title}
            </Text>
            {isOpen && (
              <Text
                numberOfLines={1}
                style={[styles.openTag, { color: look.openTag.ink, backgroundColor: look.openTag.fill }]}
              >
                {t('hub.current')}
              </Text>
            )}
          </View>
          <Text numberOfLines={1} style={[styles.sub, { color: look.quiet }]}>
            {chatSubLine(thread)}
          </Text>
        </View>
        <Text numberOfLines={1} style={[styles.time, { color: look.quiet }]}>
          {relativeTime(chatStamp(thread), now)}
        </Text>
      </Pressable>
      <MoreButton
        row={`c${thread.id}`}
        busy={deletingId === thread.id}
        items={CHAT_ROW_MENU()}
        onChoose={(index) => {
          if (index === CHAT_MENU_RENAME) renameChat(thread);
          if (index === CHAT_MENU_DELETE) deleteChat(thread);
        }}
      />
    </View>
  );
}

function HintCard() {
  const { look } = useNotebook();
  return (
    <View style={[styles.hint, { backgroundColor: look.hintFill }]}>
      <Text style={[styles.hintTitle, { color: look.ink }]}>{t('notebook.hint_title')}</Text>
      <Text style={[styles.hintBody, { color: look.body }]}>{t('notebook.hint_body')}</Text>
    </View>
  );
}

const { newChat, chatRow, openTag, hint } = NOTEBOOK;

const styles = StyleSheet.create({
  pressed: { opacity: 0.85 },
  words: { flex: 1, gap: 2 },
  newChat: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: newChat.gap,
    padding: newChat.pad,
    borderRadius: newChat.radius,
  },
  plus: { alignItems: 'center', justifyContent: 'center' },
  newChatTitle: { fontSize: newChat.title, fontWeight: '700', letterSpacing: -0.2 },
  newChatLine: { fontSize: newChat.sub, lineHeight: 17 },
  dots: { flexDirection: 'row' },
  dot: { borderWidth: newChat.dotRing, borderRadius: newChat.dot / 2 + newChat.dotRing },
  dotOver: { marginLeft: -newChat.dotLap - newChat.dotRing },
  row: { flexDirection: 'row', alignItems: 'center', marginLeft: -chatRow.padX },
  chat: {
    flex: 1,
    flexDirection: 'row',
    alignItems: 'center',
    gap: chatRow.gap,
    paddingVertical: chatRow.padY,
    paddingHorizontal: chatRow.padX,
    borderRadius: chatRow.radius,
  },
  titleLine: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  title: { flexShrink: 1, fontSize: chatRow.title, fontWeight: '600', letterSpacing: -0.2 },
  openTag: {
    flexShrink: 0,
    overflow: 'hidden',
    paddingVertical: openTag.padY,
    paddingHorizontal: openTag.padX,
    borderRadius: openTag.radius,
    fontSize: openTag.size,
    fontWeight: '600',
  },
  sub: { fontSize: chatRow.sub },
  time: { fontSize: chatRow.time },
  hint: { padding: hint.pad, borderRadius: hint.radius, gap: 4 },
  hintTitle: { fontSize: hint.title, fontWeight: '700' },
  hintBody: { fontSize: hint.body, lineHeight: hint.line },
});
