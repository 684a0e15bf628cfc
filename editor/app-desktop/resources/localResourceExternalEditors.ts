/*
 * Builds the desktop's external editors around one launch function, which sends the input over the
 * channel called after the editor's name plus "-load". The launcher module is loaded when an
 * editor is opened.
 */
import { makeResourceExternalEditors } from '@editor/resources/externalEditors/externalEditors';
import { optionalRequire } from '@foundation/optionalRequire';

/** In modal windows: closing one is the way to cancel. */
export const localResourceExternalEditors = makeResourceExternalEditors(async (editor, options) => {
  const { launchExternalEditor } = await import('@editor/resources/externalEditors/launchExternalEditor');
  return launchExternalEditor(editor, options, (input) =>
    optionalRequire('channels')!.invoke(`${editor.name}-load`, input),
  );
});
