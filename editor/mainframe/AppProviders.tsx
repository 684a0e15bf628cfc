import type { Authentication } from '@editor/account/Authentication';
import type { MakeEventsFunctionCodeWriter } from '@editor/extensions/EventsFunctionCodeWriter';
import { EventsFunctionsExtensionsProvider } from '@editor/extensions/EventsFunctionsExtensionsProvider';
import type {
  EventsFunctionsExtensionOpener,
  EventsFunctionsExtensionWriter,
} from '@editor/extensions/extensionFiles';
import { i18n, t } from '@foundation/i18n';
import { ProductConfig } from '@foundation/ProductConfig';
import { PreferencesProvider } from '@foundation/preferences/PreferencesProvider';
import { I18nProvider } from '@lingui/react';
import { AlertDialogProvider } from '@ui/AlertDialogProvider';
import { DragAndDropProvider } from '@ui/DragAndDropProvider';
import { ErrorBoundary } from '@ui/ErrorBoundary';
import { UiThemeProvider } from '@ui/UiThemeProvider';
import type { ReactNode } from 'react';
import { CommandManagerProvider } from './commands/commandManagerProviders';
import { RouterProvider } from './providers/RouterProvider';
import { UnsavedChangesProvider } from './providers/UnsavedChangesProvider';

/** What a variant of the application gives to the contexts that the whole editor shares. */
interface AppProvidersProps {
  authentication: Authentication;
  disableCheckForUpdates: boolean;
  makeEventsFunctionCodeWriter: MakeEventsFunctionCodeWriter;
  eventsFunctionsExtensionWriter: EventsFunctionsExtensionWriter | null;
  eventsFunctionsExtensionOpener: EventsFunctionsExtensionOpener | null;
  children(options: { i18n: typeof i18n }): ReactNode;
}

/**
 * What the whole editor shares. Each provider may use those around it. The contexts of accounts, stores and the other
 * subsystems that aren't there yet give their signed-out or empty values without a provider.
 */
export const AppProviders = ({ disableCheckForUpdates, children, ...services }: AppProvidersProps) => (
  <DragAndDropProvider>
    <UnsavedChangesProvider>
      <RouterProvider>
        <PreferencesProvider disableCheckForUpdates={disableCheckForUpdates}>
          <I18nProvider i18n={i18n}>
            <UiThemeProvider>
              <ErrorBoundary
                componentTitle={t('{productName} app', { productName: ProductConfig.productName })}
                scope="app"
              >
                <AlertDialogProvider>
                  <EventsFunctionsExtensionsProvider {...services} i18n={i18n}>
                    <CommandManagerProvider>{children({ i18n })}</CommandManagerProvider>
                  </EventsFunctionsExtensionsProvider>
                </AlertDialogProvider>
              </ErrorBoundary>
            </UiThemeProvider>
          </I18nProvider>
        </PreferencesProvider>
      </RouterProvider>
    </UnsavedChangesProvider>
  </DragAndDropProvider>
);
