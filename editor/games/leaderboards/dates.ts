import { i18n } from '@foundation/i18n';

const format = (date: string, options?: Intl.DateTimeFormatOptions): string =>
  Number.isNaN(Date.parse(date)) ? date : i18n.date(new Date(date), options);

/** What a service calls a date may be none: it is shown as it is then. */
export const formatDate = (date: string): string => format(date);
export const formatTime = (date: string): string => format(date, { dateStyle: 'short', timeStyle: 'short' });
