import { isDesktop } from '@foundation/optionalRequire';
import { ProductConfig } from '@foundation/ProductConfig';
import type { Purchase } from './shop';

/**
 * The link with which whoever gets a gift activates it, in the web variant of the editor. Null when the gift is activated,
 * and in a desktop application that doesn't know where that variant is.
 */
export function getPurchaseClaimUrl({ id, productId, claimableToken }: Purchase): string | null {
  const webEditorUrl = ProductConfig.webEditorUrl || (isDesktop ? '' : location.origin + location.pathname);
  if (!claimableToken || !webEditorUrl) return null;
  const query = new URLSearchParams({
    'initial-dialog': 'signup',
    'purchase-id': id,
    'claimable-token': claimableToken,
    'product-id': productId,
  });
  return `${webEditorUrl}?${query}`;
}
