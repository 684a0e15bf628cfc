import { afterEach, expect, test, vi } from 'vitest';
import { i18n } from '../i18n';
import { getRelativeOrAbsoluteDisplayDate } from './getRelativeOrAbsoluteDisplayDate';

afterEach(() => vi.useRealTimers());

test.each([
  ['2024-05-20T12:00', '2024-05-21T12:00', 'Just now'],
  ['2024-05-20T12:00', '2024-05-20T11:57:30', '2 minutes ago'],
  ['2024-05-20T12:00', '2024-05-20T10:59', '1 hour ago'],
  ['2024-05-20T00:30', '2024-05-19T23:50', 'Yesterday'],
  ['2024-05-20T12:00', '2024-05-17T09:00', '3 days ago'],
  ['2024-05-20T12:00', '2024-05-12T23:00', 'This month'],
  ['2024-05-01T00:30', '2024-04-30T23:00', 'This year'],
  ['2024-05-20T12:00', '2022-05-20T09:00', 2022],
])('at %s, %s is %s', (now, date, expected) => {
  vi.setSystemTime(new Date(now));
  expect(getRelativeOrAbsoluteDisplayDate({ i18n, dateAsNumber: Date.parse(date) })).toBe(expected);
});
