import type { AuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import { purchaseFields } from '@editor/account/userData';
import type { ProductListingData } from '@editor/services/shop';
import { isProductReceived } from './ownedProducts';

/** In milliseconds. They double with each attempt. */
const [firstDelay, longestDelay] = [2000, 32_000];

/**
 * Loads what the user has after a purchase. The services may need a moment until they list the new product: they are asked
 * again until then, also once the dialog is closed. Resolves after the first answers.
 */
export async function refreshPurchases(
  user: AuthenticatedUser,
  product?: Pick<ProductListingData, 'id'>,
  retryDelay = firstDelay,
): Promise<void> {
  const getUserId = () => user.store.getState().session?.userId;
  const userId = getUserId();
  await user.refresh(...purchaseFields);
  if (!product || retryDelay > longestDelay) return;
  const state = user.store.getState();
  // A course isn't received: its chapters are unlocked.
  const isBoughtCourse = state.coursePurchases?.some(({ productId }) => productId === product.id);
  if (isBoughtCourse || isProductReceived(state, product.id)) return;
  setTimeout(() => {
    if (getUserId() === userId) void refreshPurchases(user, product, 2 * retryDelay);
  }, retryDelay);
}
