import { i18n } from '@foundation/i18n';
import { loadAllLater } from '@foundation/loadLater';
import { PreferencesContext } from '@foundation/preferences/PreferencesContext';
import { PreferencesStoreContext } from '@foundation/preferences/usePreference';
import { I18nProvider } from '@lingui/react';
import { cleanup, render } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { type ReactNode, useContext, useMemo } from 'react';
import { afterEach, beforeAll } from 'vitest';
import { AlertDialogProvider } from '../dialogs/AlertDialogProvider';
import { DragAndDropProvider } from '../dragAndDrop/DragAndDropProvider';
import { UiThemeProvider } from '../themes/UiThemeProvider';

beforeAll(loadAllLater);
afterEach(cleanup);

interface WidgetOptions {
  /** What is stored, by the names of the preferences. */
  preferences?: Record<string, unknown>;
}

function Providers({ preferences, children }: WidgetOptions & { children: ReactNode }) {
  const defaults = useContext(PreferencesContext);
  const record = useContext(PreferencesStoreContext);
  const values = useMemo(() => ({ ...defaults.values, ...preferences }), [defaults.values, preferences]);
  const store = useMemo(() => ({ ...record, getValues: () => values }), [record, values]);
  return (
    <I18nProvider i18n={i18n}>
      <PreferencesStoreContext value={store}>
        <PreferencesContext value={{ ...defaults, values }}>
          <UiThemeProvider>
            <AlertDialogProvider>
              <DragAndDropProvider>{children}</DragAndDropProvider>
            </AlertDialogProvider>
          </UiThemeProvider>
        </PreferencesContext>
      </PreferencesStoreContext>
    </I18nProvider>
  );
}

/** Renders a widget with the editor's providers, for happy-dom tests, and returns a user-event instance. */
export function renderWidget(widget: ReactNode, { preferences }: WidgetOptions = {}) {
  const wrapper = ({ children }: { children: ReactNode }) => (
    <Providers preferences={preferences}>{children}</Providers>
  );
  return { user: userEvent.setup(), ...render(widget, { wrapper }) };
}
