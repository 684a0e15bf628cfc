/** Finds events that use an instruction which no extension declares any more, or give one a wrong parameter. */
import type {
  EventsList,
  Instruction,
  InstructionMetadata,
  Project,
  ProjectScopedContainers,
} from '@core/library';
import { getExtensions, isExtensionFromStore } from '../extensions';
import { mapFor } from '../mapFor';
import { getInstructionSentenceText } from './getInstructionSentenceText';

interface ExtensionLocation {
  locationType: 'extension';
  /** "Extension / Behavior / Function". */
  locationName: string;
  extensionName: string;
  functionName: string;
  behaviorName: string | null;
  objectName: string | null;
}

type Location = { locationType: 'scene' | 'external-events'; locationName: string } | ExtensionLocation;

interface Problem {
  isCondition: boolean;
  instructionType: string;
  instructionSentence: string;
  /** Indexes from the place's list of events down to the event. */
  eventPath: number[];
}

type MissingInstructionError = Problem & Location & { type: 'missing-instruction' };
type ParameterError = Problem &
  Location & {
    type: 'missing-parameter' | 'invalid-parameter';
    parameterIndex: number;
    parameterValue: string;
  };
export type DiagnosticError = MissingInstructionError | ParameterError;

/** In the scenes, the external events and the given extensions. */
export function findProjectDiagnosticErrors(
  project: Project,
  extensions = getExtensions(project),
): DiagnosticError[] {
  const errors: DiagnosticError[] = [];
  let paths = new Map<number, number[]>();
  let eventPath: number[] = [];

  const worker = new vn.ReadOnlyArbitraryEventsWorkerWithContextJS();
  worker.setSkipDisabledEvents(true);
  worker.doOnLaunch = (eventsList) => {
    paths = findEventPaths(eventsList);
  };
  worker.doVisitEvent = (event) => {
    eventPath = paths.get(vn.getPointer(event)) ?? eventPath;
  };
  worker.doVisitInstruction = (instruction, isCondition, scope) => {
    const place = { eventPath, ...getLocation(scope) };
    for (const problem of findInstructionProblems(instruction, isCondition, scope))
      errors.push({ ...problem, ...place });
  };

  try {
    vn.ProjectBrowserHelper.exposeProjectEventsWithoutExtensions(project, worker);
    for (const extension of extensions)
      if (!isExtensionFromStore(extension))
        vn.ProjectBrowserHelper.exposeEventsFunctionsExtensionEvents(project, extension, worker);
  } finally {
    worker.delete();
  }
  return errors;
}

/** The path of every event of a list, by the event's pointer. */
function findEventPaths(
  eventsList: EventsList,
  parentPath: number[] = [],
  paths = new Map<number, number[]>(),
): Map<number, number[]> {
  mapFor(0, eventsList.getEventsCount(), (index) => {
    const event = eventsList.getEventAt(index);
    const path = [...parentPath, index];
    paths.set(vn.getPointer(event), path);
    if (event.canHaveSubEvents()) findEventPaths(event.getSubEvents(), path, paths);
  });
  return paths;
}

function getLocation(scope: ProjectScopedContainers): Location {
  const extensionName = scope.getEventsFunctionsExtensionName();
  if (extensionName) {
    const functionName = scope.getEventsFunctionName();
    const behaviorName = scope.getEventsBasedBehaviorName() || null;
    const objectName = scope.getEventsBasedObjectName() || null;
    const names = [extensionName, behaviorName ?? objectName, functionName];
    return {
      locationType: 'extension',
      locationName: names.filter(Boolean).join(' / '),
      extensionName,
      functionName,
      behaviorName,
      objectName,
    };
  }
  const externalEventsName = scope.getExternalEventsName();
  return externalEventsName
    ? { locationType: 'external-events', locationName: externalEventsName }
    : { locationType: 'scene', locationName: scope.getLayoutName() };
}

type InstructionProblem =
  | Omit<MissingInstructionError, keyof Location | 'eventPath'>
  | Omit<ParameterError, keyof Location | 'eventPath'>;

function findInstructionProblems(
  instruction: Instruction,
  isCondition: boolean,
  scope: ProjectScopedContainers,
): InstructionProblem[] {
  const instructionType = instruction.getType();
  if (!instructionType.trim()) return [];
  const platform = vn.JsPlatform.get();
  const metadata = isCondition
    ? vn.MetadataProvider.getConditionMetadata(platform, instructionType)
    : vn.MetadataProvider.getActionMetadata(platform, instructionType);
  // An action with operator is declared without a function when its getter is gone.
  const isWithoutFunction = !isCondition && !metadata.functionName && !metadata.asyncFunctionName;
  if (isWithoutFunction || vn.MetadataProvider.isBadInstructionMetadata(metadata))
    return [
      { type: 'missing-instruction', isCondition, instructionType, instructionSentence: instructionType },
    ];

  const isWrong = (index: number) =>
    mustBeValid(instruction, metadata, index) &&
    !vn.InstructionValidator.isParameterValid(platform, scope, instruction, metadata, index);
  const wrongIndexes = mapFor(0, metadata.getParametersCount(), (index) => index).filter(isWrong);
  return wrongIndexes.map((parameterIndex) => {
    const parameterValue = instruction.getParameter(parameterIndex).getPlainString();
    return {
      type: parameterValue ? 'invalid-parameter' : 'missing-parameter',
      isCondition,
      instructionType,
      instructionSentence: getInstructionSentenceText(instruction, metadata),
      parameterIndex,
      parameterValue,
    };
  });
}

/** An empty parameter may stand for its default value, or for "no". */
function mustBeValid(instruction: Instruction, metadata: InstructionMetadata, index: number): boolean {
  const parameter = metadata.getParameter(index);
  if (parameter.isCodeOnly()) return false;
  const isEmpty = !instruction.getParameter(index).getPlainString();
  return !isEmpty || (!parameter.getDefaultValue() && parameter.getType() !== 'yesorno');
}

/** Groups errors for a report: by extension when it lacks an instruction, else by place. */
export function groupDiagnosticErrors(errors: readonly DiagnosticError[]) {
  const missingInstructions = new Map<string, MissingInstructionError[]>();
  const invalidParameters = new Map<string, ParameterError[]>();
  for (const error of errors) {
    if (error.type === 'missing-instruction')
      addTo(missingInstructions, error.instructionType.split('::')[0] || 'Unknown', error);
    else addTo(invalidParameters, `${error.locationType}: ${error.locationName}`, error);
  }
  return { missingInstructions, invalidParameters };
}

function addTo<Item>(groups: Map<string, Item[]>, key: string, item: Item): void {
  const group = groups.get(key);
  if (group) group.push(item);
  else groups.set(key, [item]);
}
