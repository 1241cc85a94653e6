/** Other apps can't share files into Quolo yet. */
export const SHARE_INBOX = false;
