import { pad2 } from './dateTimeWheels';

export type TimeChoice = readonly [hour: string, minute: string];

/** "8:5" gives 08 and 05; without a text it is the present time. */
export function parseInitialTime(text?: string): TimeChoice {
  if (!text) {
    const now = new Date();
    return [pad2(now.getHours()), pad2(now.getMinutes())];
  }
  const [hour, minute] = text.split(':');
  return [pad2(Number(hour) || 0), pad2(Number(minute) || 0)];
}
