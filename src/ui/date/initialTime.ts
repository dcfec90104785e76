import { twoDigits } from '#/utils/twoDigits';

export type TimeChoice = readonly [hour: string, minute: string];

/** "8:5" gives 08 and 05; without a text it is the present time. */
export function parseInitialTime(text?: string): TimeChoice {
  if (!text) {
    const now = new Date();
    return [twoDigits(now.getHours()), twoDigits(now.getMinutes())];
  }
  const [hour, minute] = text.split(':');
  return [twoDigits(Number(hour) || 0), twoDigits(Number(minute) || 0)];
}
