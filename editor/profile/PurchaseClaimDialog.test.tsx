// @vitest-environment happy-dom
import { AuthenticatedUserContext } from '@editor/account/AuthenticatedUserContext';
import { makeUser } from '@editor/account/testing/makeUser';
import { purchaseFields } from '@editor/account/userData';
import { shopApi } from '@editor/services/shop';
import { startTestServices } from '@editor/services/testing/startTestServices';
import { screen } from '@testing-library/react';
import { renderWidget } from '@ui/testing/renderWidget';
import { expect, test, vi } from 'vitest';
import { people } from '../../services/people';
import { signIn } from '../../services/testing/signIn';
import { PurchaseClaimDialog } from './PurchaseClaimDialog';

/**
 * Started once, before the test is registered, and shared by the whole file.
 */
const services = await startTestServices();

test('a purchase is activated although the answer got lost', async () => {
  const session = await signIn(services, people.ben);
  const [bundle] = await shopApi('GET /bundle');
  // Makes the purchase one of a bundle, so that its activation has an effect that can be checked
  // at the end: the credits of the bundle.
  services.state.purchases[0]!.productId = bundle!.id;
  const claim = { productListingData: bundle!, purchaseId: 'purchase-1', claimableToken: 'token-1' };
  // Takes the place of the user's own refresh, to see which fields are asked for after the
  // activation.
  const refresh = vi.fn(async () => {});
  // The claim gets no answer, so the dialog has to find out by itself that the purchase now
  // belongs to the user.
  services.failNext('shop POST /purchase/:id/action/claim', 'answer is lost');
  renderWidget(
    <AuthenticatedUserContext value={{ ...makeUser({ session }), refresh }}>
      <PurchaseClaimDialog claim={claim} activatesAtOnce onClose={() => {}} />
    </AuthenticatedUserContext>,
  );
  // No click comes before this, because activatesAtOnce starts the activation on mounting.
  await screen.findByText(/has been activated!/);
  // The dialog must reload what a purchase changes, even though the success was found out by a
  // detour.
  expect(refresh).toHaveBeenCalledWith(...purchaseFields);
  // They are in the bundle.
  expect(services.state.credits.get(people.ben.id)).toBe(500);
});
