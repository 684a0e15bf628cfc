import { editExtension } from '@editor/extensions/edits/ExtensionScope';
import { edit } from '@editor/project/edits/edit';
import { useEditRevision } from '@editor/project/edits/useProjectEdits';
import { toBulletList } from '@editor/project/lists/pasteNamedItems';
import type { EventsScope } from '@editor/project/scope/EventsScope';
import { useForceUpdate } from '@foundation/hooks/useForceUpdate';
import { msg } from '@foundation/i18n';
import { useAlertDialogs } from '@ui/dialogs/useAlertDialogs';
import { useContext } from 'react';
import { warnAboutBreakage } from '../../functionsList/warnAboutBreakage';
import { ExtensionEditorContext } from '../../model/useExtensionEditor';

export type Change = (apply: () => unknown) => void;

/** Renders the form again whenever a declaration changes, and returns the function that its fields change one with. */
export function useDeclarationEdits(scope: EventsScope): Change {
  useEditRevision(['extensions']);
  // No edit is reported for a function that is still outside of the project.
  const forceUpdate = useForceUpdate();
  return (apply) => {
    editExtension(scope, apply);
    forceUpdate();
  };
}

/** For the texts of a function. They change with every key, so nothing but the calling form renders again. */
export function useTextEdits(scope: EventsScope): Change {
  const forceUpdate = useForceUpdate();
  return (apply) => {
    const extension = scope.eventsFunctionsExtension;
    if (extension)
      edit({ kind: 'functionTexts', place: scope, extensionNames: [extension.getName()] }, apply);
    else apply();
    forceUpdate();
  };
}

/** Returns the function that runs a deletion or a change of type, and then tells the user what it broke. */
export function useBreakageWarning(): Change {
  const editor = useContext(ExtensionEditorContext);
  const dialogs = useAlertDialogs();
  return (apply) => (editor ? warnAboutBreakage({ editor, dialogs }, apply) : apply());
}

const replacementQuestions = {
  parameters: {
    title: msg('Existing parameters'),
    message: msg('These parameters already exist:{0}Do you want to replace them?'),
  },
  properties: {
    title: msg('Existing properties'),
    message: msg('These properties already exist:{0}Do you want to replace them?'),
  },
};

/** Asks whether what is pasted replaces the items of the same names. */
export function useReplacementQuestion(
  kind: keyof typeof replacementQuestions,
): (names: string[]) => Promise<boolean> {
  const { showConfirmation } = useAlertDialogs();
  const { title, message } = replacementQuestions[kind];
  return (names) =>
    showConfirmation({
      title,
      message: { ...message, values: { 0: toBulletList(names) } },
      confirmButtonLabel: msg('Replace'),
      dismissButtonLabel: msg('Omit'),
    });
}
