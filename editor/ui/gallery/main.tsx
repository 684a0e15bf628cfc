/**
 * Shows every widget in every theme: `?theme=Nord&section=buttons` chooses. Development and tests load this page; it is
 * no part of the editor.
 */

import { i18n } from '@foundation/i18n';
import { PreferencesProvider } from '@foundation/preferences/PreferencesProvider';
import { I18nProvider } from '@lingui/react';
import { StrictMode } from 'react';
import { createRoot } from 'react-dom/client';
import { builtInThemes, defaultThemeName } from '../themes/builtInThemes';
import { UiThemeProvider } from '../themes/UiThemeProvider';
import { sections } from './sections';

const query = new URLSearchParams(window.location.search);
const everything = 'everything';

function Choice({ name, value, options }: { name: string; value: string; options: string[] }) {
  const choose = (chosen: string) => {
    query.set(name, chosen);
    window.location.search = query.toString();
  };
  return (
    <select aria-label={name} value={value} onChange={(event) => choose(event.target.value)}>
      {options.map((option) => (
        <option key={option}>{option}</option>
      ))}
    </select>
  );
}

function Gallery() {
  const themeName = query.get('theme') ?? defaultThemeName;
  const sectionName = query.get('section') ?? everything;
  const shown = Object.entries(sections).filter(([name]) => [name, everything].includes(sectionName));
  return (
    <UiThemeProvider forcedThemeName={themeName}>
      <main className="main-frame" style={{ padding: 16 }}>
        <header style={{ display: 'flex', gap: 8, marginBottom: 12 }}>
          <Choice name="theme" value={themeName} options={[...builtInThemes.keys()]} />
          <Choice name="section" value={sectionName} options={[everything, ...Object.keys(sections)]} />
        </header>
        {shown.map(([name, Section]) => (
          <Section key={name} />
        ))}
      </main>
    </UiThemeProvider>
  );
}

createRoot(document.getElementById('root')!).render(
  <StrictMode>
    <I18nProvider i18n={i18n}>
      <PreferencesProvider>
        <Gallery />
      </PreferencesProvider>
    </I18nProvider>
  </StrictMode>,
);
