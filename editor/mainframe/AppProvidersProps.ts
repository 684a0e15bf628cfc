import type { Authentication } from '@editor/account/Authentication';
import type { MakeEventsFunctionCodeWriter } from '@editor/extensions/EventsFunctionCodeWriter';
import type {
  EventsFunctionsExtensionOpener,
  EventsFunctionsExtensionWriter,
} from '@editor/extensions/extensionFiles';
import type { i18n } from '@foundation/i18n';
import type { ReactNode } from 'react';

/** What a variant of the application gives to the contexts that the whole editor shares. */
export interface AppProvidersProps {
  authentication: Authentication;
  disableCheckForUpdates: boolean;
  makeEventsFunctionCodeWriter: MakeEventsFunctionCodeWriter;
  eventsFunctionsExtensionWriter: EventsFunctionsExtensionWriter | null;
  eventsFunctionsExtensionOpener: EventsFunctionsExtensionOpener | null;
  children(options: { i18n: typeof i18n }): ReactNode;
}
