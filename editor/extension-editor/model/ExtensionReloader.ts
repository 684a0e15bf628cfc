import { type ExtensionScope, ensureProperParameters } from '@editor/extensions/edits/ExtensionScope';
import { subscribeToEdits } from '@editor/project/edits/edit';
import { getExtensions } from '@editor/project/extensions';
import { addMissingRequiredBehaviors } from '@editor/project/objects/objectEdits';
import type { Extensions } from '@editor/workbench/useExtensions';

/** Declares extensions again after the edits made in a tab, when the user leaves what they edited. */
export class ExtensionReloader {
  /** The places of the edits that the declarations lack. */
  readonly #editedPlaces = new Set<ExtensionScope>();
  readonly #outdatedNames = new Set<string>();

  constructor(
    private readonly scope: ExtensionScope,
    private readonly extensions: Extensions,
  ) {}

  /** For as long as the tab is active. Returns the function that stops it. */
  followEdits = (): (() => void) =>
    subscribeToEdits(({ target, isDraft, refactors, items }) => {
      if (isDraft || target.place.project !== this.scope.project) return;
      if (target.kind !== 'extensions' && target.kind !== 'functionTexts') return;
      // Other extensions may name a renamed item in what they declare.
      const names = items ? getExtensions(this.scope.project).map((each) => each.getName()) : [];
      for (const name of [...target.extensionNames, ...names]) this.#outdatedNames.add(name);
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
    if (places.some((place) => place.eventsBasedBehavior)) addMissingRequiredBehaviors(project);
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
