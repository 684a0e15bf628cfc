/*
 * Supplies the titles and messages with which the user is asked to confirm a removal, for each
 * kind of project item. Every kind has three questions, chosen by what is being removed: one item,
 * several items or a folder. The texts are descriptors, still to be translated and filled in by
 * the code that asks.
 */
import type { ProjectItemKindName } from '@editor/project/items/projectItemKinds';
import { type MessageDescriptor, msg } from '@foundation/i18n';

interface RemovalQuestion {
  /**
   * Takes no values in any of the questions, so it can be shown as it is.
   */
  title: MessageDescriptor;
  /**
   * May hold the placeholder {0}, whose meaning depends on the question: a number for several
   * items, names for a folder. With 3 scenes, the text reads "these 3 scenes".
   */
  message: MessageDescriptor;
}

interface RemovalQuestions {
  /**
   * Has no placeholder: the item isn't named in the message.
   */
  single: RemovalQuestion;
  /** The message is given the number of items. */
  several: RemovalQuestion;
  /** A folder goes with all that it holds: the message is given the names. */
  folder: RemovalQuestion;
}

/**
 * Whole sentences are written out for each kind instead of being put together from a noun, since
 * plurals and word order differ between languages. External events show this even in English: they
 * are plural in the question for a single item too.
 */
export const removalQuestions: Record<ProjectItemKindName, RemovalQuestions> = {
  scene: {
    single: {
      title: msg('Remove scene'),
      message: msg("Are you sure you want to remove this scene? This can't be undone."),
    },
    several: {
      title: msg('Remove scenes'),
      message: msg("Are you sure you want to remove these {0} scenes? This can't be undone."),
    },
    folder: {
      title: msg('Remove folder and scenes'),
      message: msg(
        "Are you sure you want to remove this folder and all its content (scenes {0})? This can't be undone.",
      ),
    },
  },
  'external-layout': {
    single: {
      title: msg('Remove external layout'),
      message: msg("Are you sure you want to remove this external layout? This can't be undone."),
    },
    several: {
      title: msg('Remove external layouts'),
      message: msg("Are you sure you want to remove these {0} external layouts? This can't be undone."),
    },
    folder: {
      title: msg('Remove folder and external layouts'),
      message: msg(
        "Are you sure you want to remove this folder and all its content (external layouts {0})? This can't be undone.",
      ),
    },
  },
  'external-events': {
    single: {
      title: msg('Remove external events'),
      message: msg("Are you sure you want to remove these external events? This can't be undone."),
    },
    several: {
      title: msg('Remove external events'),
      message: msg("Are you sure you want to remove these {0} external events? This can't be undone."),
    },
    folder: {
      title: msg('Remove folder and external events'),
      message: msg(
        "Are you sure you want to remove this folder and all its content (external events {0})? This can't be undone.",
      ),
    },
  },
  'gameplay-test': {
    single: {
      title: msg('Remove gameplay test'),
      message: msg("Are you sure you want to remove this gameplay test? This can't be undone."),
    },
    several: {
      title: msg('Remove gameplay tests'),
      message: msg("Are you sure you want to remove these {0} gameplay tests? This can't be undone."),
    },
    folder: {
      title: msg('Remove folder and gameplay tests'),
      message: msg(
        "Are you sure you want to remove this folder and all its content (gameplay tests {0})? This can't be undone.",
      ),
    },
  },
};
