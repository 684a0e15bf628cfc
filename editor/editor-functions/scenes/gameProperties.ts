/** The properties of the project that tools read and set. */
import type { Project } from '@core/library';
import { isValidPackageName } from '@editor/project/gamePropertiesChecks';
import { editAsTool } from '../model/editorChanges';
import { refuse } from '../model/results';
import { readNumber } from '../model/valueText';
import { simplifyName } from '../objects/properties';
import { getSceneNotFoundMessage } from '../scopes/resolveScope';

/** Throws for a text that is no value of the property. Otherwise returns the change, and the line that reports it. */
type Parser = (project: Project, text: string, name: string) => [apply: () => void, line: string];

/**
 * An entry without `parse`, such as `templateSlug`, can be read but not set. `alias` is a second
 * name that `setGameProperty` accepts.
 */
interface GameProperty {
  alias?: string;
  get(project: Project): string | number | boolean;
  parse?: Parser;
}

/**
 * Typed as `never` because `refuse` throws, so it can stand as the last branch of an expression
 * that must give a value.
 */
const invalid = (name: string, text: string, expected: string): never =>
  refuse(`Invalid ${name}: "${text}". Must be ${expected}. Skipped.`);

/**
 * Upper and lower case are alike, so `TRUE` gives true. Anything else, such as `yes`, `1` or a
 * word with a space after it, is refused rather than read as false.
 */
export const parseBoolean = (name: string, text: string): boolean =>
  /^(true|false)$/i.test(text) ? text.toLowerCase() === 'true' : invalid(name, text, '"true" or "false"');

/**
 * The fraction is cut off before the range is checked: 1280.7 becomes 1280, while 0.9 becomes 0
 * and fails a minimum of 1. `isSafeInteger` also refuses NaN and infinite values, so none of them
 * reaches the project.
 */
function parseInteger(name: string, text: string, expected: string, minimum: number): number {
  const value = Math.trunc(readNumber(text));
  return Number.isSafeInteger(value) && value >= minimum ? value : invalid(name, text, expected);
}

const parsePixels = (name: string, text: string) => parseInteger(name, text, 'a number of pixels', 1);
/**
 * 0 and -1 pass, and so does -1.5, which is cut to -1; -2 is refused.
 */
const parseFrameRate = (name: string, text: string) =>
  parseInteger(name, text, 'a number of frames per second', -1);

function checkChoice(name: string, text: string, choices: string[]): void {
  // For `sizeOnStartupMode` the message lists `"adaptWidth", "adaptHeight" or an empty string`.
  // The comparison is exact: `Linear` is refused where `linear` is the choice.
  const labels = choices.map((choice) => (choice ? `"${choice}"` : 'an empty string'));
  if (!choices.includes(text)) invalid(name, text, `${labels.slice(0, -1).join(', ')} or ${labels.at(-1)}`);
}

/**
 * The order of the keys is that of `readGameProperties` and of the names in the error message.
 * Each `parse` checks the text at once and leaves the edit to the function it returns, so a
 * refused value changes nothing.
 */
const gameProperties: Record<string, GameProperty> = {
  name: {
    alias: 'gameName',
    get: (project) => project.getName(),
    // An empty name is accepted and only adds a notice to the line.
    parse: (project, text) => [
      () => project.setName(text),
      `Set game name to "${text}".${text ? '' : " The game can't be exported without a name."}`,
    ],
  },
  description: {
    get: (project) => project.getDescription(),
    parse: (project, text) => [() => project.setDescription(text), 'Set game description.'],
  },
  version: {
    get: (project) => project.getVersion(),
    parse: (project, text) => [() => project.setVersion(text), `Set game version to "${text}".`],
  },
  author: {
    get: (project) => project.getAuthor(),
    parse: (project, text) => [() => project.setAuthor(text), `Set game author to "${text}".`],
  },
  packageName: {
    get: (project) => project.getPackageName(),
    // An invalid package name is set all the same, and the line tells what it prevents.
    parse: (project, text) => [
      () => project.setPackageName(text),
      `Set package name to "${text}".${isValidPackageName(text) ? '' : ' The game can\'t be exported without one such as "com.example.mygame".'}`,
    ],
  },
  templateSlug: { get: (project) => project.getTemplateSlug() },
  orientation: {
    alias: 'gameOrientation',
    get: (project) => project.getOrientation(),
    parse(project, text, name) {
      checkChoice(name, text, ['default', 'landscape', 'portrait']);
      return [() => project.setOrientation(text), `Set game orientation to ${text}.`];
    },
  },
  windowWidth: {
    alias: 'gameResolutionWidth',
    get: (project) => project.getGameResolutionWidth(),
    parse(project, text, name) {
      const width = parsePixels(name, text);
      // The setter takes both sides. The other one is read when the change is applied, not when
      // the text is parsed, so a height set in between isn't put back.
      return [
        () => project.setGameResolutionSize(width, project.getGameResolutionHeight()),
        `Set game resolution width to ${width}.`,
      ];
    },
  },
  windowHeight: {
    alias: 'gameResolutionHeight',
    get: (project) => project.getGameResolutionHeight(),
    parse(project, text, name) {
      const height = parsePixels(name, text);
      return [
        () => project.setGameResolutionSize(project.getGameResolutionWidth(), height),
        `Set game resolution height to ${height}.`,
      ];
    },
  },
  adaptGameResolutionAtRuntime: {
    get: (project) => project.getAdaptGameResolutionAtRuntime(),
    parse(project, text, name) {
      const value = parseBoolean(name, text);
      return [() => project.setAdaptGameResolutionAtRuntime(value), `Set ${name} to ${value}.`];
    },
  },
  sizeOnStartupMode: {
    get: (project) => project.getSizeOnStartupMode(),
    parse(project, text, name) {
      checkChoice(name, text, ['adaptWidth', 'adaptHeight', '']);
      return [() => project.setSizeOnStartupMode(text), `Set ${name} to "${text}".`];
    },
  },
  scaleMode: {
    alias: 'gameScaleMode',
    get: (project) => project.getScaleMode(),
    parse(project, text, name) {
      checkChoice(name, text, ['linear', 'nearest']);
      return [() => project.setScaleMode(text), `Set game scale mode to ${text}.`];
    },
  },
  pixelsRounding: {
    get: (project) => project.getPixelsRounding(),
    parse(project, text, name) {
      const value = parseBoolean(name, text);
      return [() => project.setPixelsRounding(value), `Set ${name} to ${value}.`];
    },
  },
  antialiasingMode: {
    get: (project) => project.getAntialiasingMode(),
    parse(project, text, name) {
      checkChoice(name, text, ['none', 'MSAA']);
      return [() => project.setAntialiasingMode(text), `Set ${name} to ${text}.`];
    },
  },
  minFPS: {
    alias: 'minimumFPS',
    get: (project) => project.getMinimumFPS(),
    parse(project, text, name) {
      const value = parseFrameRate(name, text);
      return [() => project.setMinimumFPS(value), `Set minimum FPS to ${value}.`];
    },
  },
  maxFPS: {
    alias: 'maximumFPS',
    get: (project) => project.getMaximumFPS(),
    parse(project, text, name) {
      const value = parseFrameRate(name, text);
      return [() => project.setMaximumFPS(value), `Set maximum FPS to ${value}.`];
    },
  },
  firstLayout: {
    alias: 'firstScene',
    get: (project) => project.getFirstLayout(),
    parse(project, text) {
      // An empty text skips the lookup because it resets the property; any other has to name an
      // existing scene.
      if (text && !project.hasLayoutNamed(text))
        refuse(`${getSceneNotFoundMessage(project, text)} \`firstLayout\` not changed.`);
      return [
        () => project.setFirstLayout(text),
        text
          ? `Set "${text}" as the first scene loaded when the game starts (firstLayout).`
          : 'Reset firstLayout: the first scene of the project will be loaded when the game starts.',
      ];
    },
  },
};

/**
 * Derived from the table, so a new entry with a `parse` is offered in the error message without
 * further work.
 */
export const settableGamePropertyNames = Object.keys(gameProperties).filter(
  (name) => gameProperties[name]?.parse,
);

export const propertyNameMatches = (wanted: string, name: string): boolean =>
  simplifyName(wanted) === simplifyName(name);

/**
 * Includes the properties that can't be set, and uses the keys, not the aliases.
 */
export const readGameProperties = (project: Project) =>
  Object.fromEntries(Object.entries(gameProperties).map(([name, { get }]) => [name, get(project)]));

/** Returns the line that reports the change, or throws. */
export function setGameProperty(project: Project, wantedName: string, text: string): string {
  // Without an alias, the key stands in for it. For `gameScaleMode` the alias matches and `name`
  // becomes `scaleMode`. No match gives an empty array, which leaves both variables undefined.
  const [name, property] =
    Object.entries(gameProperties).find(([each, { alias = each }]) =>
      [each, alias].some((candidate) => propertyNameMatches(wantedName, candidate)),
    ) ?? [];
  // A property that can only be read is refused like an unknown one: `templateSlug` is found, but
  // has no `parse`.
  if (!name || !property?.parse)
    refuse(
      `Unknown project property: "${wantedName}". Supported properties: ${settableGamePropertyNames.join(', ')}. Skipped.`,
    );
  // Parsing comes before `editAsTool`, so a refused value never starts an edit. The parser gets
  // the key of the table for its messages, not the name that was asked for.
  const [apply, line] = property.parse(project, text, name);
  editAsTool({ kind: 'properties', place: { project } }, apply);
  return line;
}
