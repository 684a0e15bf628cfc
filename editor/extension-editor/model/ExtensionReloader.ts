import { type ExtensionScope, ensureProperParameters } from '@editor/extensions/edits/ExtensionScope';
import { edit, subscribeToEdits } from '@editor/project/edits/edit';
import type { Extensions } from '@editor/workbench/useExtensions';

/**
 * Brings the platform up to date with the edits made in a tab. Declarations are cheap, and are reloaded when the user
 * leaves what they edited. The code of all extensions is only generated when the tab is left or a game needs it.
 */
export class ExtensionReloader {
  /** The places of the edits that the declarations lack. */
  readonly #editedPlaces = new Set<ExtensionScope>();
  readonly #outdatedNames = new Set<string>();
  #isCodeOutdated = false;

  constructor(
    private readonly scope: ExtensionScope,
    private readonly extensions: Extensions,
  ) {}

  /** For as long as the tab is active. Returns the function that stops it. */
  followEdits = (): (() => void) =>
    subscribeToEdits(({ target, isDraft, refactors }) => {
      if (isDraft || target.place.project !== this.scope.project) return;
      this.#isCodeOutdated = true;
      if (target.kind !== 'extensions' && target.kind !== 'functionTexts') return;
      for (const name of target.extensionNames) this.#outdatedNames.add(name);
      if (target.place.eventsFunctionsExtension) this.#editedPlaces.add(target.place as ExtensionScope);
      // Events use the new names already, and would show unknown instructions.
      if (refactors) this.#reloadMetadata();
    });

  /** The user is done with a function, behavior or object. */
  commitEdits(): void {
    const { project } = this.scope;
    const places = [...this.#editedPlaces].filter(
      (place) => (place.eventsBasedBehavior ?? place.eventsBasedObject)?.isAlive,
    );
    this.#editedPlaces.clear();
    for (const place of places) {
      ensureProperParameters(place);
      this.#outdatedNames.add(place.eventsFunctionsExtension.getName());
    }
    this.#reloadMetadata();

    const refactorer = vn.WholeProjectRefactorer;
    if (
      places.some((place) => place.eventsBasedBehavior) &&
      refactorer.findInvalidRequiredBehaviorProperties(project).size() > 0
    )
      edit({ kind: 'objects', place: { project }, isNewTypeUsed: true }, () =>
        refactorer.fixInvalidRequiredBehaviorProperties(project),
      );
  }

  /** Does nothing unless something was edited since the last time. */
  loadExtensions(options: { shouldHotReloadEditor: boolean }): void {
    this.commitEdits();
    if (!this.#isCodeOutdated) return;
    this.#isCodeOutdated = false;
    void this.extensions.onLoadEventsFunctionsExtensions(options);
  }

  #reloadMetadata(): void {
    const { project } = this.scope;
    const names = [...this.#outdatedNames];
    this.#outdatedNames.clear();
    try {
      for (const name of names)
        if (project.hasEventsFunctionsExtensionNamed(name))
          this.extensions.onReloadEventsFunctionsExtensionMetadata(project.getEventsFunctionsExtension(name));
    } catch (error) {
      console.warn(
        'Error while loading events functions extensions - ignoring this in the context of the EventsFunctionsExtensionEditorContainer.',
        error,
      );
    }
  }
}
