import type { ProductListingData } from '@editor/services/shop';
import type { MessageDescriptor } from '@foundation/i18n';
import { ProductConfig } from '@foundation/ProductConfig';
import { Store } from '@foundation/Store';

export interface CreditsOffer {
  missingCredits: number;
  /** What opened it. */
  placementId: string;
}

export interface CreditsUsage {
  title: string;
  message: string;
  /** What is bought, if it is a product of the store. */
  product?: ProductListingData;
  /** Spends the credits. */
  onConfirm(): Promise<void>;
  successMessage: MessageDescriptor;
}

/** The dialogs about credits and payments, which any screen may open. */
export class CreditsDialogsStore {
  readonly store = new Store<{
    packages: CreditsOffer | null;
    usage: CreditsUsage | null;
    /** Waits for the store's password. */
    onPassword: ((password: string | null) => void) | null;
  }>({ packages: null, usage: null, onPassword: null });

  /** Resolves to nothing for a store that has none, and to null when the user has closed the dialog. */
  askForStorePassword = (): Promise<string | null | undefined> =>
    ProductConfig.hasStorePassword
      ? new Promise((resolve) => {
          const onPassword = (password: string | null) => {
            this.store.update({ onPassword: null });
            resolve(password);
          };
          this.store.update({ onPassword });
        })
      : Promise.resolve(undefined);

  openCreditsPackageDialog = ({
    missingCredits = 0,
    placementId = 'unknown',
  }: Partial<CreditsOffer> = {}): void => this.store.update({ packages: { missingCredits, placementId } });
  closeCreditsPackageDialog = (): void => this.store.update({ packages: null });

  openCreditsUsageDialog = (usage: CreditsUsage): void => this.store.update({ usage });
  closeCreditsUsageDialog = (): void => this.store.update({ usage: null });

  /** For the next user, who has chosen nothing of it. */
  startOver(): void {
    this.store.getState().onPassword?.(null);
    this.store.update({ packages: null, usage: null });
  }
}
