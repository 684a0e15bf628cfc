// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { formatPurchaseDetails } from './PurchasesDialog';

/**
 * This moment falls on June 1 in time zones from ten hours behind UTC to thirteen ahead, which the
 * expected texts rely on.
 */
const createdAt = '2024-06-01T10:00:00Z';

test.each([
  [{ createdAt, paymentDetails: { total: 1999, currency: 'EUR' } }, 'Jun 1, 2024 · €19.99'],
  [{ createdAt, paymentDetails: { total: 1999 } }, 'Jun 1, 2024 · $19.99'],
  [{ createdAt, paymentDetails: { total: null } }, 'Jun 1, 2024'],
  // One part that can't be shown doesn't hide the others.
  [{ createdAt, paymentDetails: { total: 1999, currency: 'euros' } }, 'Jun 1, 2024'],
  [{ createdAt: 'yesterday', paymentDetails: { total: 1999 } }, '$19.99'],
])('describes the purchase %o', (purchase, text) => {
  // The rows with an unknown currency or date make the formatter warn, which is expected and would
  // only clutter the output.
  vi.spyOn(console, 'warn').mockReturnValue();
  expect(formatPurchaseDetails(purchase)).toBe(text);
});
