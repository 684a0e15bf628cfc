import { mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';

const settings = {
  /** It would offer to store passwords, in a bubble over the app's window. */
  credentials_enable_service: false,
  /** It would ask an outside host about each password that the user types. */
  profile: { password_manager_leak_detection: false },
};

/** There is no switch for it, only the profile's file of settings. The browser must not run. */
export function turnOffPasswordManager(profile: string): void {
  const folder = join(profile, 'Default');
  const file = join(folder, 'Preferences');
  let stored: { credentials_enable_service?: boolean; profile?: object } = {};
  try {
    stored = JSON.parse(readFileSync(file, 'utf8'));
  } catch {
    // A new profile; the browser replaces a damaged file too.
  }
  const { credentials_enable_service, profile: details } = stored;
  if (credentials_enable_service === false && Object(details).password_manager_leak_detection === false)
    return;
  mkdirSync(folder, { recursive: true });
  writeFileSync(
    file,
    JSON.stringify({ ...stored, ...settings, profile: { ...details, ...settings.profile } }),
  );
}
