import { expect, test } from 'vitest';

const ANDROID = './index.ts';
const { bytesOfReply, textOfReply }: typeof import('.') = await import(ANDROID);

/** When the connection drops, a phone hands over what has come as a whole reply. */
const reply = (text: string, length: number) =>
  new Response(text, { headers: { 'Content-Length': String(length) } });

test('a reply that broke off on its way counts as none', async () => {
  expect(await textOfReply(reply('[1, 2]', 6))).toBe('[1, 2]');
  await expect(textOfReply(reply('[1, ', 6))).rejects.toThrow('unexpected end');
  expect(await bytesOfReply(reply('%PDF', 4))).toHaveLength(4);
  expect(await bytesOfReply(new Response('%PDF'))).toHaveLength(4);
  await expect(bytesOfReply(reply('%PDF', 9000))).rejects.toThrow('unexpected end');
});
