/**
 * Curves that users saved under a name, in the project or in an extension. A parameter of type "easing" holds the
 * quoted name of one, the quoted name of a built-in easing, or a quoted "cubic-bezier(...)".
 */
import type {
  EventsFunctionsExtension,
  NamedEasing,
  NamedEasingsContainer,
  ParameterMetadata,
  Project,
  ProjectScopedContainers,
} from '@core/library';
import {
  type CubicBezierPoints,
  formatCubicBezier,
  isBuiltInEasingName,
  parseCubicBezier,
} from '@core/tables/easings';
import { type MessageDescriptor, msg } from '@foundation/i18n';
import type { EditTarget } from './edits/EditTarget';
import { edit, refactorWithSteps } from './edits/edit';
import { mapFor } from './mapFor';

/** The easings in scope of some events, and their owners. */
interface ScopeAccessor {
  get(): ProjectScopedContainers;
  getScope(): { project: Project; eventsFunctionsExtension?: EventsFunctionsExtension | null };
}

type PointsByName = Record<string, CubicBezierPoints>;

const quote = (name: string): string => `"${name}"`;

/** The text between quotes; null when the value isn't a single string literal. */
export const unquoteEasingValue = (value: string): string | null => /^"([^"]*)"$/.exec(value)?.[1] ?? null;

export const isEasingParameter = (metadata: ParameterMetadata | null | undefined): boolean =>
  metadata?.getType() === 'easing';

export const getScopeNamedEasings = (accessor: ScopeAccessor | null): NamedEasingsContainer | null =>
  accessor ? accessor.get().getNamedEasings() : null;

/** The extension that the events belong to, as long as the project has it. */
function getScopeExtension(accessor: ScopeAccessor): EventsFunctionsExtension | null {
  const { project, eventsFunctionsExtension } = accessor.getScope();
  const name = eventsFunctionsExtension?.getName();
  return name && project.hasEventsFunctionsExtensionNamed(name)
    ? project.getEventsFunctionsExtension(name)
    : null;
}

/** Where new named easings go. */
const getNamedEasingsContainer = (accessor: ScopeAccessor): NamedEasingsContainer =>
  (getScopeExtension(accessor) ?? accessor.getScope().project).getNamedEasings();

const getEasings = (container: NamedEasingsContainer | null): NamedEasing[] =>
  container ? mapFor(0, container.getNamedEasingsCount(), (index) => container.getNamedEasingAt(index)) : [];

const getPoints = (easing: NamedEasing): CubicBezierPoints => [
  easing.getX1(),
  easing.getY1(),
  easing.getX2(),
  easing.getY2(),
];

function setPoints(easing: NamedEasing, [x1, y1, x2, y2]: CubicBezierPoints): void {
  easing.setX1(x1);
  easing.setY1(y1);
  easing.setX2(x2);
  easing.setY2(y2);
}

export const getNamedEasingNames = (container: NamedEasingsContainer | null): string[] =>
  getEasings(container).map((easing) => easing.getName());

export const getNamedEasingPointsByName = (container: NamedEasingsContainer | null): PointsByName =>
  Object.fromEntries(getEasings(container).map((easing) => [easing.getName(), getPoints(easing)]));

/** The second list first. */
export const mergeNameLists = (first: readonly string[], second: readonly string[]): string[] => [
  ...second,
  ...first.filter((name) => !second.includes(name)),
];

/** What to draw for a value: the curve behind a name. */
export function resolveEasingValue(value: string, pointsByName: PointsByName): string {
  const points = Object.hasOwn(pointsByName, value) ? pointsByName[value] : undefined;
  return points ? formatCubicBezier(points) : value;
}

export function findNamedEasingWithSamePoints(
  points: CubicBezierPoints,
  pointsByName: PointsByName,
  ignoredName: string | null = null,
): string | null {
  const text = formatCubicBezier(points);
  const same = Object.entries(pointsByName).find(
    ([name, candidate]) => name !== ignoredName && formatCubicBezier(candidate) === text,
  );
  return same?.[0] ?? null;
}

/** Why a name can't be given to an easing, or null. The easing being edited may keep its own, `ignoredName`. */
export function validateNamedEasingName(
  name: string,
  { existingNames, ignoredName }: { existingNames: readonly string[]; ignoredName?: string | null },
): MessageDescriptor | null {
  const trimmed = name.trim();
  if (!trimmed) return msg('The name cannot be empty.');
  if (isBuiltInEasingName(trimmed)) return msg('This name is already used by a built-in easing.');
  if (parseCubicBezier(trimmed)) return msg('A named easing cannot be a cubic-bezier(...) value.');
  if (!vn.Project.isNameSafe(trimmed))
    return msg('The name can only contain letters, digits and underscores, and cannot start with a digit.');
  if (trimmed !== ignoredName && existingNames.includes(trimmed))
    return msg('A named easing with this name already exists.');
  return null;
}

/** Why events can't use a value, or null. */
export function validateEasingValue(
  value: string,
  namedEasings: readonly string[],
): MessageDescriptor | null {
  const name = unquoteEasingValue(value);
  // Values other than string literals are validated by the field.
  const isValid =
    name === null || isBuiltInEasingName(name) || !!parseCubicBezier(name) || namedEasings.includes(name);
  return isValid ? null : msg('This named easing is not defined in this scope.');
}

interface NamedEasingChange {
  projectScopedContainersAccessor: ScopeAccessor;
}

function getEditTarget(accessor: ScopeAccessor): EditTarget {
  const place = { project: accessor.getScope().project };
  const extension = getScopeExtension(accessor);
  return extension
    ? { kind: 'extensions', place, extensionNames: [extension.getName()] }
    : { kind: 'properties', place };
}

export function createNamedEasing({
  projectScopedContainersAccessor,
  name,
  points,
  onChange,
}: NamedEasingChange & {
  name: string;
  points: CubicBezierPoints;
  onChange: (value: string) => void;
}): void {
  const container = getNamedEasingsContainer(projectScopedContainersAccessor);
  edit(getEditTarget(projectScopedContainersAccessor), () =>
    setPoints(container.insertNewNamedEasing(name, container.getNamedEasingsCount()), points),
  );
  onChange(quote(name));
}

/** Every parameter that uses the easing follows its new name. */
export function updateNamedEasing({
  projectScopedContainersAccessor,
  oldName,
  newName,
  points,
  currentValue,
  onChange,
}: NamedEasingChange & {
  oldName: string;
  newName: string;
  points: CubicBezierPoints;
  /** The value of the parameter that is being edited. */
  currentValue: string;
  onChange: (value: string) => void;
}): void {
  const container = getNamedEasingsContainer(projectScopedContainersAccessor);
  if (!container.hasNamedEasingNamed(oldName)) return;
  const easing = container.getNamedEasing(oldName);
  const isRenamed = newName !== oldName;
  const change = () => {
    setPoints(easing, points);
    easing.setName(newName);
    if (isRenamed) renameUses(projectScopedContainersAccessor, oldName, newName);
  };
  edit(getEditTarget(projectScopedContainersAccessor), change, { refactors: isRenamed });
  if (isRenamed && currentValue === quote(oldName)) onChange(quote(newName));
}

function renameUses(accessor: ScopeAccessor, oldName: string, newName: string): void {
  const { project } = accessor.getScope();
  const extension = getScopeExtension(accessor);
  const refactorer = vn.WholeProjectRefactorer;
  refactorWithSteps([oldName], () => {
    if (extension)
      refactorer.renameNamedEasingInEventsFunctionsExtension(project, extension, oldName, newName);
    else refactorer.renameNamedEasing(project, oldName, newName);
  });
}

/** Events that use the easing keep its name, and `validateEasingValue` tells what is wrong with them. */
export function deleteNamedEasing({
  projectScopedContainersAccessor,
  name,
}: NamedEasingChange & { name: string }): void {
  const container = getNamedEasingsContainer(projectScopedContainersAccessor);
  if (!container.hasNamedEasingNamed(name)) return;
  edit(getEditTarget(projectScopedContainersAccessor), () => container.removeNamedEasing(name));
}
