/*
 * Turns the YAML text of a project's settings file into typed settings. The text is parsed once,
 * and the four sections are then read from the same root independently, so an unusable section
 * doesn't take the others with it. Toolbar buttons also need the scripts of package.json, which
 * the caller supplies as a callback that is called only when there are buttons to check. A section
 * with nothing usable is absent from the result rather than empty.
 */
import type { ResourceCustomPropertyDefinition } from '@editor/resources/ResourceManagementProps';
import { SafeExtractor } from '@foundation/SafeExtractor';
import { parse } from 'yaml';
import { type ProjectSettings, scriptHookNames, type ToolbarButtonSetting } from '../state/ProjectSettings';

/**
 * In characters. A long list takes the parser the square of its length: the file of a stranger's project could freeze the
 * editor as soon as it opens.
 */
const longestFile = 100_000;
const logPrefix = '[ProjectSettingsReader]';
/**
 * These names end up in a request to run an npm script, so spaces and shell characters are
 * refused: "build:web" passes, "a;b" doesn't.
 */
const scriptNamePattern = /^[a-zA-Z0-9_:-]+$/;
const propertyNamePattern = /^[a-zA-Z0-9_-]+$/;

/**
 * Returns null so that a reader can warn and drop its entry in one return statement.
 */
function skip(reason: string): null {
  console.warn(`${logPrefix} Skipping ${reason}`);
  return null;
}

/** Leaves invalid entries out, one by one. Rejects when the text isn't YAML, or too long. */
export async function parseProjectSettings(
  text: string,
  readPackageJson: () => Promise<string>,
): Promise<ProjectSettings> {
  if (text.length > longestFile) throw new Error(`It has more than ${longestFile} characters.`);
  // Without known tags, explicit ones such as !!binary or !!set don't produce special objects.
  const root: unknown = parse(text, { resolveKnownTags: false });
  const preferences = readMapping(root, 'preferences', SafeExtractor.extractNumberOrStringOrBooleanProperty);
  const toolbarButtons = await readToolbarButtons(root, readPackageJson);
  const shortcuts = readMapping(root, 'shortcuts', SafeExtractor.extractStringProperty);
  const resourceCustomProperties = readResourceProperties(root);
  console.info(
    `${logPrefix} Loaded: ${preferences.length} preferences, ${toolbarButtons.length} buttons, ${shortcuts.length} shortcuts, ${resourceCustomProperties.length} resource custom properties`,
  );
  // Spreading false adds nothing, so a file that holds only a list gives {}.
  return {
    ...(preferences.length > 0 && { preferences: Object.fromEntries(preferences) }),
    ...(toolbarButtons.length > 0 && { toolbarButtons }),
    ...(shortcuts.length > 0 && { shortcuts: Object.fromEntries(shortcuts) }),
    ...(resourceCustomProperties.length > 0 && { resourceCustomProperties }),
  };
}

/** The entries of a section whose values have the expected type. */
function readMapping<Value>(
  root: unknown,
  section: string,
  extract: (mapping: unknown, key: string) => Value | null,
): [string, Value][] {
  const mapping = SafeExtractor.extractObjectProperty(root, section) ?? {};
  return Object.keys(mapping).flatMap((key): [string, Value][] => {
    // Only null means unusable: false, 0 and an empty string are kept.
    const value = extract(mapping, key);
    return value === null ? [] : [[key, value]];
  });
}

async function readToolbarButtons(
  root: unknown,
  readPackageJson: () => Promise<string>,
): Promise<ToolbarButtonSetting[]> {
  const entries = SafeExtractor.extractArrayProperty(root, 'toolbarButtons');
  // Returns before package.json is read when there is nothing to check against it.
  if (!entries?.length) return [];
  let scripts: object;
  try {
    scripts = SafeExtractor.extractObjectProperty(JSON.parse(await readPackageJson()), 'scripts') ?? {};
  } catch {
    // A failed read and invalid JSON both end here. They only cost the buttons, and the other
    // sections still load.
    console.info(`${logPrefix} No package.json found - toolbar buttons disabled`);
    return [];
  }
  if (Object.keys(scripts).length === 0) return [];
  return entries.flatMap((entry) => readToolbarButton(entry, scripts) ?? []);
}

function readToolbarButton(entry: unknown, scripts: object): ToolbarButtonSetting | null {
  const [name, icon, npmScript, hookName] = ['name', 'icon', 'npmScript', 'hook'].map((key) =>
    SafeExtractor.extractStringProperty(entry, key),
  );
  if (!name || !icon || !npmScript) return null;
  if (!scriptNamePattern.test(npmScript)) return skip(`button "${name}": invalid script name "${npmScript}"`);
  // The name must lead to a non-empty string. "constructor" matches the pattern but is refused
  // here, because no script text stands under it.
  if (!SafeExtractor.extractStringProperty(scripts, npmScript))
    return skip(`button "${name}": script "${npmScript}" not found in package.json`);
  // An unknown hook name doesn't invalidate the button: with "onSave" it stays in the toolbar,
  // bound to no event.
  const hook = scriptHookNames.find((known) => known === hookName);
  return {
    name,
    icon,
    npmScript,
    ...(hook && { hook }),
    ...(SafeExtractor.extractBooleanProperty(entry, 'keepTerminalOpen') && { keepTerminalOpen: true }),
  };
}

function readResourceProperties(root: unknown): ResourceCustomPropertyDefinition[] {
  const byName = new Map<string, ResourceCustomPropertyDefinition>();
  for (const entry of SafeExtractor.extractArrayProperty(root, 'resourceCustomProperties') ?? []) {
    const definition = readResourceProperty(entry);
    if (!definition) continue;
    const { name } = definition;
    // Setting an existing key would keep its old position in the map. Deleting it first moves the
    // last definition to the end: twice, packed, twice gives packed, twice.
    if (byName.delete(name))
      console.warn(`${logPrefix} Duplicate resource custom property "${name}": the last definition wins.`);
    byName.set(name, definition);
  }
  return [...byName.values()];
}

function readResourceProperty(entry: unknown): ResourceCustomPropertyDefinition | null {
  const [name, type, label, description] = ['name', 'type', 'label', 'description'].map((key) =>
    SafeExtractor.extractStringProperty(entry, key),
  );
  if (typeof name !== 'string') return skip('resource custom property without a name.');
  // An empty name gets past the check above and is refused here, since the pattern needs at least
  // one character.
  if (!propertyNamePattern.test(name))
    return skip(`resource custom property "${name}": name must match ${propertyNamePattern}.`);
  if (type !== 'string' && type !== 'boolean' && type !== 'number')
    return skip(`resource custom property "${name}": invalid type "${type ?? ''}".`);
  // Empty names are dropped. If no kind is left, the field is omitted below.
  const resourceKinds = SafeExtractor.extractStringArrayProperty(entry, 'resourceKinds')?.filter(Boolean);
  // Compared with null below, so that a default of false or 0 survives.
  const defaultValue = SafeExtractor.extractNumberOrStringOrBooleanProperty(entry, 'default');
  return {
    name,
    type,
    label: label || name,
    ...(description && { description }),
    ...(!!resourceKinds?.length && { resourceKinds }),
    ...(defaultValue !== null && { default: defaultValue }),
  };
}
