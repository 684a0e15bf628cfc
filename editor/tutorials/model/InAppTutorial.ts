/** The format of lessons: JSON documents that come from a service, or from a developer's file. */
import type { MessageDescriptor } from '@foundation/i18n';

/** One of the two. The catalogue's messages take the data of the project as their values. */
export interface TranslatedText {
  messageByLocale?: Record<string, string>;
  messageDescriptor?: string | MessageDescriptor;
}

const editorIdentifiers = [
  'Scene',
  'EventsSheet',
  'Home',
  'ExternalEvents',
  'ExternalLayout',
  'Extension',
  'Resources',
] as const;
export type EditorIdentifier = (typeof editorIdentifiers)[number];

export interface InAppTutorialTooltip {
  title?: TranslatedText;
  description?: TranslatedText;
  touchDescription?: TranslatedText;
  /** As in "top" or "bottom-start". */
  placement?: string;
  mobilePlacement?: string;
  image?: { dataUrl: string; width?: string };
  /** Anchored on the mascot, in place of an element. */
  standalone?: boolean;
}

/** When a step is done. Its text fields that name something are keys of the project data. */
export interface InAppTutorialTrigger {
  presenceOfElement?: string;
  absenceOfElement?: string;
  /** "sceneKey:EventsSheet" */
  editorIsActive?: string;
  valueEquals?: string | boolean | null;
  valueHasChanged?: true;
  /** "objectKey", or "objectKey:sceneKey" */
  instanceAddedOnScene?: string;
  instancesCount?: number;
  objectAddedInLayout?: true;
  previewLaunched?: true;
  inGameMessage?: TranslatedText;
  inGameTouchMessage?: TranslatedText;
  inGameMessagePosition?: string;
  clickOnTooltipButton?: TranslatedText;
}

export interface InAppTutorialDialogContent {
  content: {
    messageDescriptor?: TranslatedText['messageDescriptor'];
    messageByLocale?: TranslatedText['messageByLocale'];
    image?: { imageSource: string; linkHref?: string };
  }[];
}

export interface InAppTutorialFlowStep {
  id?: string;
  /** A selector of the page, or one of the references of `getTutorialElementSelector`. */
  elementToHighlightId?: string;
  isTriggerFlickering?: boolean;
  /** Ends a chapter. */
  isCheckpoint?: boolean;
  deprecated?: boolean;
  nextStepTrigger?: InAppTutorialTrigger;
  shortcuts?: { stepId: string; trigger: InAppTutorialTrigger }[];
  dialog?: InAppTutorialDialogContent;
  /** What is recorded when the step is left, by the key that later steps use. */
  mapProjectData?: Record<string, string>;
  tooltip?: InAppTutorialTooltip;
  /** Passed over when it is done already. */
  skippable?: boolean;
  isOnClosableDialog?: boolean;
  interactsWithCanvas?: boolean;
  disableBlockingLayer?: boolean;
}

export interface InAppTutorialEditorSwitch {
  editor: EditorIdentifier;
  /** The key of the scene's name. */
  scene?: string;
}

/** Mostly the names that the user chose for scenes and objects, by keys that the lesson's author chose. */
export type InAppTutorialProjectData = Record<string, string>;

export interface InAppTutorial {
  id: string;
  flow: InAppTutorialFlowStep[];
  editorSwitches: Record<string, InAppTutorialEditorSwitch>;
  endDialog: InAppTutorialDialogContent;
  availableLocales?: string[];
  initialProjectData?: InAppTutorialProjectData;
  initialTemplateUrl?: string;
  /** A lesson of a few minutes. The others have chapters, and are continued later. */
  isMiniTutorial?: boolean;
  /** Blocks the window outside of the highlighted element. */
  shouldRestrictUI?: boolean;
}

const requiredKeys = ['id', 'flow', 'editorSwitches', 'endDialog', 'availableLocales'];
const stepKeys = Object.keys({
  elementToHighlightId: 0,
  id: 0,
  isTriggerFlickering: 0,
  isCheckpoint: 0,
  deprecated: 0,
  nextStepTrigger: 0,
  shortcuts: 0,
  dialog: 0,
  mapProjectData: 0,
  tooltip: 0,
  skippable: 0,
  isOnClosableDialog: 0,
  interactsWithCanvas: 0,
  disableBlockingLayer: 0,
} satisfies Record<keyof InAppTutorialFlowStep, 0>);

/**
 * Whether a lesson of the service can be played. It may say more than this version of the editor understands, unlike the
 * file of an author, who wants to know about each mistake.
 */
export function canPlayInAppTutorial(document: unknown): document is InAppTutorial {
  const { flow, editorSwitches, endDialog } = Object(document) as Record<string, unknown>;
  return (
    Array.isArray(flow) &&
    flow.every((step) => step && typeof step === 'object') &&
    !!editorSwitches &&
    Array.isArray(Object(endDialog).content)
  );
}

/** Returns what is wrong with a document. Only its structure is checked, not the values inside of steps. */
export function checkInAppTutorialFormat(document: unknown): string[] {
  const tutorial = Object(document) as Record<string, unknown>;
  const switches = Object.entries(Object(tutorial['editorSwitches']) as InAppTutorial['editorSwitches']);
  const flow = Array.isArray(tutorial['flow']) ? (tutorial['flow'] as InAppTutorialFlowStep[]) : [];
  return [
    ...requiredKeys
      .filter((key) => !tutorial[key] || (key === 'flow' && !Array.isArray(tutorial[key])))
      .map((key) => `Top level key ${key} missing in file.`),
    ...switches.flatMap(([stepId, { editor }]) => [
      ...(editor ? [] : [`Editor switch ${stepId} doesn't have editor key.`]),
      ...(editorIdentifiers.includes(editor)
        ? []
        : [`Editor switch ${stepId} with identifier ${editor} unknown.`]),
    ]),
    ...flow.flatMap((step, index) => {
      const unknownKeys = Object.keys(Object(step)).filter((key) => !stepKeys.includes(key));
      return unknownKeys.length > 0
        ? [`Flow step with id ${step.id ?? 'unknown'} at index ${index} has unknown key(s) ${unknownKeys})`]
        : [];
    }),
  ];
}
