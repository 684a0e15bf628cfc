import type { Layout, Project } from '@core/library';
import type { ProjectEdit } from '@editor/project/edits/edit';
import { getInstanceCountOfObject } from '@editor/project/objects/instances';
import { Store } from '@foundation/Store';
import { getScreenType } from '@ui/window/useScreenType';
import { getChaptersProgress } from './model/chapters';
import { isTutorialTriggerFulfilled, type ShownEditor } from './model/elementReferences';
import type {
  InAppTutorial,
  InAppTutorialEditorSwitch,
  InAppTutorialFlowStep,
  InAppTutorialProjectData,
} from './model/InAppTutorial';
import { interpolateTutorialText } from './model/tutorialTexts';

/** What a step points at. */
export interface TutorialTarget {
  element: Element;
  /** The element is a long list, whose row for the step is out of view. */
  rowIs?: 'above' | 'below';
}

/** What the player sees of the editor. */
export interface TutorialEnvironment {
  getProject(): Project | null;
  /** In all windows. */
  getShownEditors(): ShownEditor[];
  findTarget(reference: string, data: InAppTutorialProjectData): TutorialTarget | null;
  readValue(element: Element): string | boolean;
}

export interface TutorialPlayerState {
  stepIndex: number;
  projectData: InAppTutorialProjectData;
  target: TutorialTarget | null;
  /** The step can't be shown at its element, which isn't there. */
  isTargetMissing: boolean;
  /** The user has left the editor that the step is about, which is this one. */
  leftEditor: ShownEditor | null;
  /** The last step is done. */
  isFinished: boolean;
  /** Grows while the step's text has numbers in it that change. */
  revision: number;
}

/** How often the player looks at the page. */
export const checkIntervalMs = 250;
/** Fields are read less often, so that users can finish a word. */
const valueIntervalMs = 1000;
/** For so long, elements may be missing and other editors be open before the lesson reacts. */
const patienceMs = 1000;

/** Follows what the user does, and decides which step of a lesson is shown. */
export class TutorialPlayer {
  readonly store: Store<TutorialPlayerState>;
  private expectedEditor: InAppTutorialEditorSwitch = { editor: 'Home' };
  private fallbackStepIndex = 0;
  /** How many objects each scene had when the step began. */
  private readonly objectCounts = new Map<string, number>();
  private firstValue: string | boolean | undefined;
  private lastValueCheck = 0;
  private awaySince: number | null = null;
  private missingSince: number | null = null;
  /** Reported already. */
  private brokenReference: string | undefined;

  constructor(
    readonly tutorial: InAppTutorial,
    start: { stepIndex: number; projectData: InAppTutorialProjectData },
    private readonly environment: TutorialEnvironment,
  ) {
    this.store = new Store<TutorialPlayerState>({
      stepIndex: start.stepIndex,
      projectData: start.projectData,
      target: null,
      isTargetMissing: false,
      leftEditor: null,
      isFinished: false,
      revision: 0,
    });
    const { flow, editorSwitches } = tutorial;
    const before = flow.slice(0, start.stepIndex + 1);
    this.fallbackStepIndex = Math.max(
      0,
      before.findLastIndex((step) => !step.isOnClosableDialog),
    );
    const lastSwitch = before.findLast(({ id }) => id && Object.hasOwn(editorSwitches, id))?.id;
    if (lastSwitch) this.expectedEditor = editorSwitches[lastSwitch]!;
    this.enterStep(start.stepIndex);
  }

  /** Undefined in an empty lesson, and after the end of one that got shorter since the user left it. */
  get step(): InAppTutorialFlowStep | undefined {
    return this.tutorial.flow[this.store.getState().stepIndex];
  }

  /** Where the user has to be for the step. */
  getExpectedEditor(): ShownEditor {
    const { editor, scene } = this.expectedEditor;
    return { editor, sceneName: scene === undefined ? undefined : this.store.getState().projectData[scene] };
  }

  private enterStep(stepIndex: number): void {
    const step = this.tutorial.flow[stepIndex];
    this.store.update({
      stepIndex,
      target: null,
      isTargetMissing: false,
      ...(!step && { isFinished: true }),
    });
    if (!step) return;
    if (step.id && Object.hasOwn(this.tutorial.editorSwitches, step.id))
      this.expectedEditor = this.tutorial.editorSwitches[step.id]!;
    if (!step.isOnClosableDialog) this.fallbackStepIndex = stepIndex;
    this.objectCounts.clear();
    this.hasNewObject();
    this.firstValue = undefined;
    this.lastValueCheck = Date.now();
    this.missingSince = null;
  }

  private isFulfilled({ nextStepTrigger }: Pick<InAppTutorialFlowStep, 'nextStepTrigger'>): boolean {
    const { environment } = this;
    const { projectData } = this.store.getState();
    return isTutorialTriggerFulfilled(nextStepTrigger, projectData, {
      hasElement: (reference) => environment.findTarget(reference, projectData) !== null,
      shownEditors: environment.getShownEditors(),
    });
  }

  /** Called at short intervals. Moves on when the user has done what the step asks for. */
  check = (): void => {
    const { step } = this;
    if (!step || this.store.getState().isFinished) return;
    try {
      const next = this.findNextStep(step);
      if (next !== null) this.moveTo(next.stepIndex, next.gathers);
    } catch (error) {
      // A mistake of the lesson's author.
      console.error('The lesson can not go on:', error);
    }
    this.look();
  };

  private findNextStep(step: InAppTutorialFlowStep): { stepIndex: number; gathers: boolean } | null {
    const { flow } = this.tutorial;
    const { stepIndex } = this.store.getState();
    // The user may be ahead of steps that can be skipped. The furthest one that is done counts.
    let last = stepIndex;
    while (last < flow.length - 1 && flow[last]!.skippable) last++;
    for (let index = last; index >= stepIndex; index--)
      if (this.isFulfilled(flow[index]!)) return { stepIndex: index + 1, gathers: true };

    for (const { stepId, trigger } of step.shortcuts ?? []) {
      if (
        !this.isFulfilled({ nextStepTrigger: trigger }) &&
        !(trigger.objectAddedInLayout && this.hasNewObject())
      )
        continue;
      const target = flow.findIndex(({ id }) => id === stepId);
      if (target >= 0) return { stepIndex: target, gathers: true };
      console.warn(`Step with id ${stepId} could not be found. Shortcut not taken.`);
      return null;
    }
    if (step.nextStepTrigger?.objectAddedInLayout && this.hasNewObject())
      return { stepIndex: stepIndex + 1, gathers: true };
    return this.isValueReached(step) || this.hasInstances(step)
      ? { stepIndex: stepIndex + 1, gathers: false }
      : null;
  }

  private isValueReached({ elementToHighlightId, nextStepTrigger }: InAppTutorialFlowStep): boolean {
    const { valueEquals, valueHasChanged } = nextStepTrigger ?? {};
    const isWatched = valueHasChanged || (valueEquals !== undefined && valueEquals !== null);
    if (!elementToHighlightId || !isWatched) return false;
    const { element } =
      this.environment.findTarget(elementToHighlightId, this.store.getState().projectData) ?? {};
    if (!element) return false;
    const value = this.environment.readValue(element);
    // The field may appear only after the step has begun.
    this.firstValue ??= value;
    if (Date.now() - this.lastValueCheck < valueIntervalMs) return false;
    this.lastValueCheck = Date.now();
    if (valueEquals === undefined || valueEquals === null) return value !== this.firstValue;
    return typeof value === 'string' && typeof valueEquals === 'string'
      ? value.replace(/\s/g, '') === valueEquals.replace(/\s/g, '')
      : value === valueEquals;
  }

  private hasInstances({ nextStepTrigger }: InAppTutorialFlowStep): boolean {
    const { instanceAddedOnScene, instancesCount = 1 } = nextStepTrigger ?? {};
    if (!instanceAddedOnScene) return false;
    const { projectData } = this.store.getState();
    const [objectKey = '', sceneKey = ''] = instanceAddedOnScene.split(':');
    const objectName = projectData[objectKey];
    const scene = this.getScene(projectData[sceneKey]);
    return (
      !!objectName &&
      !!scene &&
      getInstanceCountOfObject(scene.getInitialInstances(), objectName) >= instancesCount
    );
  }

  /** The scene with that name, else the first one. */
  private getScene(name: string | undefined): Layout | undefined {
    const layouts = this.environment.getProject()?.layouts ?? [];
    return layouts.find((layout) => layout.getName() === name) ?? layouts[0];
  }

  private hasNewObject(): boolean {
    const shown = this.environment.getShownEditors().find(({ sceneName }) => sceneName !== undefined);
    const scene = shown && this.getScene(shown.sceneName);
    if (!scene) return false;
    const count = scene.getObjects().getObjectsCount();
    if (!this.objectCounts.has(scene.getName())) this.objectCounts.set(scene.getName(), count);
    return count > this.objectCounts.get(scene.getName())!;
  }

  private moveTo(target: number, gathers: boolean): void {
    const { flow } = this.tutorial;
    const { stepIndex, projectData } = this.store.getState();
    let index = target;
    while (
      index < flow.length - 1 &&
      (flow[index]!.deprecated || (flow[index]!.skippable && this.isFulfilled(flow[index]!)))
    )
      index++;
    if (gathers) {
      const gathered = { ...projectData };
      for (let left = stepIndex; left < Math.min(index, flow.length); left++)
        Object.assign(gathered, this.readProjectData(left));
      this.store.update({ projectData: gathered });
    }
    if (index < flow.length) this.enterStep(index);
    else {
      // The user may have been ahead of the last steps.
      const last = Math.max(0, flow.length - 1);
      this.store.update({ isFinished: true, stepIndex: last, target: null, leftEditor: null });
    }
  }

  /** What a step records about the project, mostly the names that the user has just chosen. */
  private readProjectData(stepIndex: number): InAppTutorialProjectData {
    const project = this.environment.getProject();
    const sources = Object.entries(this.tutorial.flow[stepIndex]!.mapProjectData ?? {});
    return Object.fromEntries(
      sources.flatMap(([key, source]) => {
        const { layouts = [] } = project ?? {};
        if (source === 'projectLastSceneName') {
          if (!project) return [];
          const scene = layouts.at(-1);
          if (!scene) throw new Error(`No layout was found in project after step ${stepIndex} of flow`);
          return [[key, scene.getName()]];
        }
        const [kind, sceneKey = ''] = source.split(':');
        const scene = this.getScene(this.store.getState().projectData[sceneKey]);
        if (kind !== 'sceneLastObjectName' || !scene) return [];
        const objects = scene.getObjects();
        if (objects.getObjectsCount() === 0)
          throw new Error(`No object was found in layout after step ${stepIndex} of flow`);
        return [[key, objects.getObjectAt(objects.getObjectsCount() - 1).getName()]];
      }),
    );
  }

  /** The user can go on, or leave, also when the lesson's author has mistyped the reference. */
  private findTarget(reference: string): TutorialTarget | null {
    try {
      return this.environment.findTarget(reference, this.store.getState().projectData);
    } catch (error) {
      if (this.brokenReference !== reference)
        console.error(`The lesson points at "${reference}", which can not be looked for:`, error);
      this.brokenReference = reference;
      return null;
    }
  }

  /** Finds what the step points at, or what keeps the user from it. */
  private look(): void {
    const { step, environment } = this;
    const { isFinished, target: oldTarget, stepIndex, revision } = this.store.getState();
    if (isFinished || !step) return;
    const { scene } = this.expectedEditor;
    const { editor, sceneName } = this.getExpectedEditor();
    const isThere = environment
      .getShownEditors()
      .some((shown) => shown.editor === editor && (scene === undefined || shown.sceneName === sceneName));
    this.awaySince = isThere ? null : (this.awaySince ?? Date.now());
    const isAway = this.awaySince !== null && Date.now() - this.awaySince >= patienceMs;

    const reference = step.elementToHighlightId;
    const found = reference ? this.findTarget(reference) : null;
    const isMissing = !!reference && !found && !isAway;
    this.missingSince = isMissing ? (this.missingSince ?? Date.now()) : null;
    const isTargetMissing = this.missingSince !== null && Date.now() - this.missingSince >= patienceMs;
    if (isTargetMissing && this.fallbackStepIndex !== stepIndex) {
      this.enterStep(this.fallbackStepIndex);
      return;
    }

    const isSameTarget = found?.element === oldTarget?.element && found?.rowIs === oldTarget?.rowIs;
    const hasLiveNumbers = JSON.stringify(step.tooltip ?? null).includes('$(instancesCount:');
    this.store.update({
      target: isSameTarget ? oldTarget : found,
      isTargetMissing,
      leftEditor: isAway ? { editor, sceneName } : null,
      revision: hasLiveNumbers ? revision + 1 : revision,
    });
  }

  /** For the button of a tooltip, and that of a dialog between chapters. */
  goToNextStep = (options: { gathers: boolean }): void => {
    try {
      this.moveTo(this.store.getState().stepIndex + 1, options.gathers);
    } catch (error) {
      console.error('The lesson can not go on:', error);
    }
    this.look();
  };

  /** A preview has started. */
  onPreviewLaunch = (): void => {
    if (this.step?.nextStepTrigger?.previewLaunched) this.goToNextStep({ gathers: false });
  };

  /** What the game says that is started now. */
  getPreviewMessage = (): { message: string; position: string } | null => {
    const { previewLaunched, inGameMessage, inGameTouchMessage, inGameMessagePosition } =
      this.step?.nextStepTrigger ?? {};
    if (!previewLaunched) return null;
    const text = (getScreenType() === 'touch' && inGameTouchMessage) || inGameMessage;
    const message = interpolateTutorialText(
      text,
      this.store.getState().projectData,
      this.environment.getProject(),
    );
    return message ? { message, position: inGameMessagePosition ?? 'bottom-left' } : null;
  };

  /** Follows a new name. */
  changeData = (oldValue: string, newValue: string): void => {
    const { projectData } = this.store.getState();
    const key = Object.keys(projectData).findLast((each) => projectData[each] === oldValue);
    if (key !== undefined) this.store.update({ projectData: { ...projectData, [key]: newValue } });
  };

  /** Follows the new name of an object, unless it is one of another scene. */
  followObject = (
    scene: Layout | null | undefined,
    { oldName, newName, global }: NonNullable<ProjectEdit['renamedObject']>,
  ): void => {
    const isOwn = global || scene === this.getScene(this.getExpectedEditor().sceneName);
    // The value may be the name of a scene, too.
    const isScene = this.environment.getProject()?.layouts.some((layout) => layout.getName() === oldName);
    if (isOwn && !isScene) this.changeData(oldName, newName);
  };

  getProgress = () => {
    const { stepIndex, projectData } = this.store.getState();
    return {
      step: stepIndex,
      progress: getChaptersProgress(this.tutorial.flow, stepIndex),
      projectData,
    };
  };
}
