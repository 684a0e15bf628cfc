/*
 * Keeps the content of each credits dialog in a shared store, where null means closed. Each method
 * updates only its own field, so opening or closing one dialog leaves the other as it is.
 */
import type { MessageDescriptor } from '@foundation/i18n';
import { Store } from '@foundation/Store';

export interface CreditsUsage {
  title: string;
  message: string;
  /** Spends the credits. */
  onConfirm(): Promise<void>;
  successMessage: MessageDescriptor;
}

/** The two dialogs about credits, which any screen may open. */
export class CreditsDialogsStore {
  readonly store = new Store<{
    packages: { missingCredits: number } | null;
    usage: CreditsUsage | null;
  }>({ packages: null, usage: null });

  /**
   * Called without an argument or without an amount, it stores 0 missing credits.
   */
  openCreditsPackageDialog = ({ missingCredits = 0 } = {}): void =>
    this.store.update({ packages: { missingCredits } });
  closeCreditsPackageDialog = (): void => this.store.update({ packages: null });

  openCreditsUsageDialog = (usage: CreditsUsage): void => this.store.update({ usage });
  closeCreditsUsageDialog = (): void => this.store.update({ usage: null });
}
