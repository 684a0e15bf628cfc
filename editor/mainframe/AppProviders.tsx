import { AuthenticatedUserProvider } from '@editor/account/AuthenticatedUserProvider';
import type { Authentication } from '@editor/account/Authentication';
import { CommandManagerProvider } from '@editor/commands/commandManagerProviders';
import { tokenPanels } from '@editor/economy/tokenPanels';
import { LiveMcpServerProvider } from '@editor/editor-functions/liveServer/LiveMcpServerProvider';
import type { MakeEventsFunctionCodeWriter } from '@editor/extensions/EventsFunctionCodeWriter';
import { EventsFunctionsExtensionsProvider } from '@editor/extensions/EventsFunctionsExtensionsProvider';
import type {
  EventsFunctionsExtensionOpener,
  EventsFunctionsExtensionWriter,
} from '@editor/extensions/extensionFiles';
import { PlatformAuthProvider } from '@editor/platform/PlatformAuthProvider';
import { UnsavedChangesProvider } from '@editor/project/UnsavedChangesProvider';
import { TokenPanelsContext } from '@editor/project-settings/TokenPanelsContext';
import { Resource3DPreviewProvider } from '@editor/resources/resource3DPreview/Resource3DPreviewProvider';
import { stores } from '@editor/stores/stores';
import { InAppTutorialProvider } from '@editor/tutorials/InAppTutorialProvider';
import { i18n, t } from '@foundation/i18n';
import { ProductConfig } from '@foundation/ProductConfig';
import { PreferencesProvider } from '@foundation/preferences/PreferencesProvider';
import { hasService } from '@foundation/services/serviceUrls';
import { I18nProvider } from '@lingui/react';
import { AlertDialogProvider } from '@ui/dialogs/AlertDialogProvider';
import { giveUpQuestions } from '@ui/dialogs/openQuestions';
import { DragAndDropProvider } from '@ui/dragAndDrop/DragAndDropProvider';
import { ErrorBoundary } from '@ui/errors/ErrorBoundary';
import { UiThemeProvider } from '@ui/themes/UiThemeProvider';
import type { ReactNode } from 'react';
import { RouterProvider } from './providers/RouterProvider';

/** What a variant of the application gives to the contexts that the whole editor shares. */
interface AppProvidersProps {
  authentication: Authentication;
  makeEventsFunctionCodeWriter: MakeEventsFunctionCodeWriter;
  eventsFunctionsExtensionWriter: EventsFunctionsExtensionWriter | null;
  eventsFunctionsExtensionOpener: EventsFunctionsExtensionOpener | null;
  children(options: { i18n: typeof i18n }): ReactNode;
}

/** Ends what is open for a user who leaves, where `EndsWithUser` doesn't reach. */
async function cleanUpAfterLogout(userId: string, hasLoggedOut: boolean): Promise<void> {
  giveUpQuestions();
  stores.navigator.startOver();
  stores.creditsDialogs.startOver();
  if (!hasService('project')) return;
  const { cleanUpCloudStorage } = await import('@editor/storage/cloud/cleanUpCloudStorage');
  await cleanUpCloudStorage(userId, hasLoggedOut);
}

/** The context providers of the whole editor. Each provider may use those around it. */
export const AppProviders = ({ authentication, children, ...services }: AppProvidersProps) => (
  <DragAndDropProvider>
    <UnsavedChangesProvider>
      <RouterProvider>
        <PreferencesProvider>
          <I18nProvider i18n={i18n}>
            <UiThemeProvider>
              <ErrorBoundary
                componentTitle={t('{productName} app', { productName: ProductConfig.productName })}
                scope="app"
              >
                <AlertDialogProvider>
                  <PlatformAuthProvider>
                    <TokenPanelsContext value={tokenPanels}>
                      <AuthenticatedUserProvider
                        authentication={authentication}
                        cleanUpAfterLogout={cleanUpAfterLogout}
                      >
                        <EventsFunctionsExtensionsProvider {...services} i18n={i18n}>
                          <CommandManagerProvider>
                            <Resource3DPreviewProvider>
                              <LiveMcpServerProvider>
                                <InAppTutorialProvider>{children({ i18n })}</InAppTutorialProvider>
                              </LiveMcpServerProvider>
                            </Resource3DPreviewProvider>
                          </CommandManagerProvider>
                        </EventsFunctionsExtensionsProvider>
                      </AuthenticatedUserProvider>
                    </TokenPanelsContext>
                  </PlatformAuthProvider>
                </AlertDialogProvider>
              </ErrorBoundary>
            </UiThemeProvider>
          </I18nProvider>
        </PreferencesProvider>
      </RouterProvider>
    </UnsavedChangesProvider>
  </DragAndDropProvider>
);
