import type { Project } from '@core/library';
import { isExtensionFromStore } from '@editor/project/extensions';
import { t } from '@foundation/i18n';

/** An error of an extension's code while a scene was edited inside the running game. */
export interface InGameEditorExtensionError {
  id: number;
  /** The same error has the same key, however often it is thrown. */
  key: string;
  extensionName: string | null;
  phase: string;
  type: string | null;
  message: string;
  stack: string;
  count: number;
}

export const formatExtensionErrorLocation = ({
  phase,
  type,
  extensionName,
}: InGameEditorExtensionError): string =>
  t('{phase} of {place}', { phase, place: type || extensionName || t('an extension') });

/** Whether the extension came from the store: its code isn't to be changed. */
export const isExtensionErrorFromStore = (
  project: Project | null,
  { extensionName }: InGameEditorExtensionError,
): boolean =>
  !!project &&
  !!extensionName &&
  project.hasEventsFunctionsExtensionNamed(extensionName) &&
  isExtensionFromStore(project.getEventsFunctionsExtension(extensionName));

const maxNames = 6;

/**
 * The user-facing function names in a stack trace. The innermost call always comes first. The game chooses the text: the
 * patterns take no longer than it is long.
 */
function readNames(stack: string): string[] {
  const frames = stack.matchAll(/^ *at (?:async )?([^\s(]+)(?: \[as ([^\]\n]+)\])?/gm);
  return [...frames].flatMap(([, name = '', alias], index) => {
    const shown = alias ?? name;
    const generated =
      /^vnrt\.evtsExt__((?:(?!__)[^.])+)__([^.]+)\.(?:[^.]+\.(?:prototype\.)?([^.]+)Context\.)?func$/.exec(
        shown,
      );
    if (generated) {
      const [extension, owner, method] = generated.slice(1).map((part) => part?.replaceAll('_95', '_'));
      return [`${extension}::${owner}${method ? `.${method}` : ''}`];
    }
    if (shown.startsWith('userFunc0x')) return ['JavaScript code event'];
    return index === 0 ? [shown] : [];
  });
}

/** "Extension::Function → JavaScript code event": through which functions of extensions an error came. */
export function getCallChainFromStack(stack: string): string | null {
  const chain = readNames(stack)
    .filter((name, index, names) => name !== names[index - 1])
    .reverse();
  if (chain.length === 0) return null;
  const shown = chain.length > maxNames ? [...chain.slice(0, 2), '…', ...chain.slice(-3)] : chain;
  return shown.join(' → ');
}
