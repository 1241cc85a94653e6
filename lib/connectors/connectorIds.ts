/** In the order of the connectors list. "calendar" and "reminders" are the phone's own; "gcal" is Google Calendar. */
export const LIST_ORDER = [
  'share',
  'calendar',
  'reminders',
  'goodnotes',
  'notion',
  'drive',
  'gcal',
  'classroom',
] as const;

export type ConnectorId = (typeof LIST_ORDER)[number];
