import type {
  ForegroundPresentation,
  NotificationChannel,
  NotificationContent,
  NotificationPermission,
  Notifications,
} from './types';

export type { ForegroundPresentation, NotificationContent, NotificationPermission } from './types';

export interface Scheduled extends NotificationContent {
  at: number;
  channelId: string;
}

const GRANTED: NotificationPermission = { granted: true, status: 'granted', canAskAgain: true };

/** A phone whose notifications a test can look at, and whose student answers as the test says. */
class NotificationsDouble implements Notifications {
  answer: NotificationPermission = GRANTED;
  /** What the student chooses in the system's question. */
  choice: NotificationPermission = GRANTED;
  timesAsked = 0;
  rule: (kind: string | undefined) => ForegroundPresentation = () => {
    throw new Error('Nobody has set the rule.');
  };
  readonly channels = new Map<string, NotificationChannel>();
  readonly scheduled = new Map<string, Scheduled>();
  private made = 0;

  reset() {
    this.answer = GRANTED;
    this.choice = GRANTED;
    this.timesAsked = 0;
    this.channels.clear();
    this.scheduled.clear();
  }
  permission = async () => this.answer;
  askPermission = async () => {
    this.timesAsked += 1;
    this.answer = this.choice;
    return this.answer;
  };
  presentInApp = (rule: (kind: string | undefined) => ForegroundPresentation) => {
    this.rule = rule;
  };
  createChannel = async (id: string, channel: NotificationChannel) => {
    this.channels.set(id, channel);
  };
  schedule = async (content: NotificationContent, at: number, channelId: string) => {
    this.made += 1;
    const id = `notification-${this.made}`;
    this.scheduled.set(id, { ...content, at, channelId });
    return id;
  };
  cancel = async (id: string) => {
    this.scheduled.delete(id);
  };
  cancelAll = async () => this.scheduled.clear();
}

export const notifications = new NotificationsDouble();
