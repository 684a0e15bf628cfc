import type { I18n } from '@lingui/core';

interface DisplayDateOptions {
  i18n: I18n;
  /** Milliseconds since the epoch. */
  dateAsNumber: number;
  relativeLimit?: 'currentWeek' | 'currentYear';
  sameDayFormat?: 'todayAndHour' | 'today' | 'timeAgo';
  dayBeforeFormat?: 'yesterdayAndHour' | 'yesterday';
  sameWeekFormat?: 'thisWeek' | 'timeAgo';
}

const minuteMs = 60_000;
const hourMs = 60 * minuteMs;

/** Says when something happened: relative to now while it is recent, else by its date or its year. */
export function getRelativeOrAbsoluteDisplayDate(options: DisplayDateOptions): string | number {
  const { i18n, dateAsNumber, sameDayFormat } = options;
  const now = new Date();
  const date = new Date(dateAsNumber);
  const elapsed = now.getTime() - dateAsNumber;
  const isThisYear = date.getFullYear() === now.getFullYear();
  const isThisMonth = isThisYear && date.getMonth() === now.getMonth();
  const calendarDaysAgo = isThisMonth ? now.getDate() - date.getDate() : Number.POSITIVE_INFINITY;
  const withHour = (day: string) => `${day} ${date.toLocaleTimeString(i18n.locale, { hour: 'numeric' })}`;

  if (elapsed < minuteMs) return i18n._('Just now');
  if (calendarDaysAgo === 0) {
    if (sameDayFormat === 'todayAndHour') return withHour(i18n._('Today'));
    if (sameDayFormat === 'today') return i18n._('Today');
    const hoursAgo = Math.floor(elapsed / hourMs);
    if (hoursAgo === 0)
      return i18n._('{minutesAgo} minutes ago', { minutesAgo: Math.floor(elapsed / minuteMs) });
    return hoursAgo === 1 ? i18n._('1 hour ago') : i18n._('{hoursAgo} hours ago', { hoursAgo });
  }
  if (calendarDaysAgo === 1)
    return options.dayBeforeFormat === 'yesterdayAndHour'
      ? withHour(i18n._('Yesterday'))
      : i18n._('Yesterday');
  if (calendarDaysAgo <= 7) {
    if (options.sameWeekFormat === 'thisWeek') return i18n._('This week');
    const daysAgo = Math.floor(elapsed / (24 * hourMs));
    return daysAgo === 1 ? i18n._('1 day ago') : i18n._('{daysAgo} days ago', { daysAgo });
  }
  if (options.relativeLimit === 'currentWeek') return date.toLocaleDateString(i18n.locale);
  if (isThisMonth) return i18n._('This month');
  return isThisYear ? i18n._('This year') : date.getFullYear();
}
