/*
 * Sets up widget tests: importing it registers hooks that run before and after the tests, and its
 * function renders a widget within the providers for translations, preferences, theme, dialogs and
 * dragging. The preferences of a test go into a store of its own, so that tests don't share them.
 */
import { i18n } from '@foundation/i18n';
import { loadAllLater } from '@foundation/loadLater';
import { PreferencesStore } from '@foundation/preferences/PreferencesStore';
import { PreferencesContext } from '@foundation/preferences/usePreference';
import { I18nProvider } from '@lingui/react';
import { cleanup, render } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { type ReactNode, useMemo } from 'react';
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
  // One store lasts as long as the preferences object stays the same. A new store at each render
  // would drop what the widget has saved in the meantime.
  const store = useMemo(() => new PreferencesStore(preferences), [preferences]);
  return (
    <I18nProvider i18n={i18n}>
      <PreferencesContext value={store}>
        <UiThemeProvider>
          <AlertDialogProvider>
            <DragAndDropProvider>{children}</DragAndDropProvider>
          </AlertDialogProvider>
        </UiThemeProvider>
      </PreferencesContext>
    </I18nProvider>
  );
}

/** Renders a widget with the editor's providers, for happy-dom tests, and returns a user-event instance. */
export function renderWidget(widget: ReactNode, { preferences }: WidgetOptions = {}) {
  // Given as a wrapper, not put around the widget, so that `rerender` from the result keeps the
  // providers too.
  const wrapper = ({ children }: { children: ReactNode }) => (
    <Providers preferences={preferences}>{children}</Providers>
  );
  return { user: userEvent.setup(), ...render(widget, { wrapper }) };
}
