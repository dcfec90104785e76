import { twoDigits } from '#/utils/twoDigits';

const DAY = 86_400_000;

/** The time of a message of the last 24 hours, else its day, with the year when it is another one. */
export function formatMessageTime(timestamp: number, now: Date): string {
  const time = new Date(timestamp);
  const day = `${twoDigits(time.getMonth() + 1)}-${twoDigits(time.getDate())}`;
  if (time.getFullYear() !== now.getFullYear()) return `${time.getFullYear()}-${day}`;
  if (now.getTime() - timestamp > DAY) return day;
  return `${twoDigits(time.getHours())}:${twoDigits(time.getMinutes())}`;
}
