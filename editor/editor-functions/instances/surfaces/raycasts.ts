/** Casts rays in the in-game editor, which knows the real shapes of instances. Failures are thrown as refusals. */
import type { EditedLocation, RaycastHit, RaycastRequest } from '@core/tables/raycasts';
import {
  enableInGameEditor,
  getInGameEditorUpdateStatus,
  raycastInGameEditor,
} from '@editor/preview/inGameEdition/inGameEditorRegistry';
import { delay } from '@foundation/async/delay';
import type { EditorFunctionEnvironment } from '../../model/EditorFunction';
import { getErrorMessage, refuse } from '../../model/results';
import type { InstancesScope } from '../../scopes/instancesScope';
import type { Vector } from '../boxes';
import type { SurfaceOptions, Up } from './surfaceOptions';

export type SurfaceRay = RaycastRequest['rays'][number];
export type SurfaceMode = RaycastRequest['mode'];

/**
 * Takes from the environment only what opening the scope and casting rays require.
 */
export interface SurfaceSearch
  extends Pick<EditorFunctionEnvironment, 'editorCallbacks' | 'ensureExtensionsUpToDate' | 'requireTrust'> {
  scope: InstancesScope;
  options: SurfaceOptions;
}

/**
 * Counts for each call of `retry`: showing the scope and each batch of rays have their own 20
 * seconds.
 */
const deadlineMs = 20_000;
const retryMs = 200;
/**
 * 1200 rays make three requests, of 500, 500 and 200.
 */
const batchSize = 500;
const advice =
  'Nothing was changed. Retry, or give the positions without `drop_to_surface`/`surface_beneath`.';

/**
 * A 2D vector gets a Z of 0. With "-y" up, falling means a growing Y, hence the plus sign there
 * and the minus sign for Z.
 */
export const makeSurfaceRay = ([x = 0, y = 0, z = 0]: Vector, up: Up, length = 2_000_000): SurfaceRay => ({
  from: [x, y, z],
  to: up === 'z' ? [x, y, z - length] : [x, y + length, z],
});

/**
 * Both custom object names are null for other scopes, so that a custom object still shown by the
 * editor doesn't pass for the scene.
 */
const getInGameEditorLocation = ({ scope, layout, externalLayout }: InstancesScope): EditedLocation => ({
  sceneName: layout?.getName() ?? null,
  externalLayoutName: externalLayout?.getName() ?? null,
  ...(scope.type === 'custom_object_variant'
    ? {
        eventsBasedObjectType: `${scope.extension_name}::${scope.custom_object_name}`,
        eventsBasedObjectVariantName: scope.variant_name,
      }
    : { eventsBasedObjectType: null, eventsBasedObjectVariantName: null }),
});

/**
 * Undefined and null count as the same absent name. Before the editor has reported any location,
 * the answer is false.
 */
const isInGameEditorShowingScope = (shown: EditedLocation | null, scope: InstancesScope): boolean =>
  !!shown &&
  Object.entries(getInGameEditorLocation(scope)).every(
    ([key, name]) => (shown[key as keyof EditedLocation] || null) === (name || null),
  );

/**
 * Any other type of scope opens nothing, and the wait that follows then depends on what is already
 * shown.
 */
function openEditor({ scope: { scope }, editorCallbacks }: SurfaceSearch): void {
  if (scope.type === 'custom_object_variant')
    editorCallbacks.onOpenCustomObjectEditor(
      scope.extension_name,
      scope.custom_object_name,
      scope.variant_name,
    );
  else if (scope.type === 'external_layout') editorCallbacks.onOpenExternalLayout(scope.external_layout_name);
  else if (scope.type === 'scene')
    editorCallbacks.onOpenLayout(scope.scene_name, {
      openEventsEditor: false,
      openSceneEditor: true,
      focusWhenOpened: 'scene',
    });
}

/** Repeats the attempt until it returns something, and refuses at the deadline. */
async function retry<Result>(problem: string, attempt: () => Promise<Result | null>): Promise<Result> {
  // Kept through later attempts that return nothing without failing, so the refusal still tells
  // the last error.
  let lastError = '';
  // The pause comes after each attempt, the first one being immediate. The deadline is only looked
  // at between attempts: one that is running is not cut short, so the wait can last longer than
  // `deadlineMs`.
  for (const deadline = Date.now() + deadlineMs; Date.now() < deadline; await delay(retryMs)) {
    try {
      const result = await attempt();
      // False is retried like null, which `showScopeInInGameEditor` relies on when another
      // location is still shown.
      if (result) return result;
    } catch (error) {
      lastError = ` (${getErrorMessage(error)})`;
    }
  }
  return refuse(`Surfaces could not be found: the 3D editor ${problem}${lastError}. ${advice}`);
}

/** Returns the sentence that tells the agent of it. */
export async function showScopeInInGameEditor(search: SurfaceSearch): Promise<string> {
  const { scope } = search;
  // Both steps come before the editor is touched: if either fails, no tab is opened.
  await search.requireTrust();
  await search.ensureExtensionsUpToDate();
  // Read before opening and enabling, which can change it. Later, the returned sentence couldn't
  // tell that the editor was switched.
  const wasDisabled = getInGameEditorUpdateStatus() === 'disabled';
  openEditor(search);
  // The tab must be rendered before the status says anything about it.
  await delay(retryMs);
  await retry(`did not show ${scope.label} in time`, async () => {
    const status = getInGameEditorUpdateStatus();
    // Asked again each time: it loads lazily, and can't be enabled before that.
    if (status === 'disabled') enableInGameEditor();
    if (status !== 'up-to-date') return null;
    // A request without rays: only its `editedLocation` matters, to learn what the game is really
    // showing.
    const { editedLocation } = await raycastInGameEditor({
      rays: [],
      mode: '3d',
      includedObjectNames: null,
      excludedObjectNames: [],
      excludedInstanceUuids: [],
    });
    return isInGameEditorShowingScope(editedLocation, scope);
  });
  return `${wasDisabled ? 'Switched the scene editor to the 3D editor and opened' : 'Opened'} ${scope.label} in the editor to find the surfaces.`;
}

/** Returns one hit, or null, for each ray. */
export async function raycastInBatches(
  { scope, options: { includedObjectNames, excludedObjectNames } }: SurfaceSearch,
  mode: SurfaceMode,
  rays: SurfaceRay[],
  excludedInstanceUuids: string[] = [],
): Promise<(RaycastHit | null)[]> {
  // Filled batch after batch, one at a time, so the hit at an index belongs to the ray at that
  // index.
  const hits: (RaycastHit | null)[] = [];
  for (let start = 0; start < rays.length; start += batchSize) {
    const batch = rays.slice(start, start + batchSize);
    // An answer without a location counts as none and is asked for again.
    const answer = await retry('did not answer', async () => {
      const request = { rays: batch, mode, includedObjectNames, excludedObjectNames, excludedInstanceUuids };
      const received = await raycastInGameEditor(request);
      return received.editedLocation ? received : null;
    });
    // Outside of `retry`, so that another scene opened between two batches is refused at once, not
    // waited for. Without this, hits from two scenes could be mixed.
    if (!isInGameEditorShowingScope(answer.editedLocation, scope))
      refuse(
        `Surfaces could not be found: the 3D editor stopped showing ${scope.label} (another scene was opened). Nothing was changed. Retry.`,
      );
    // The game runs the project's own code, which could answer with anything.
    const isHit = (hit?: RaycastHit | null): hit is RaycastHit =>
      !!hit && [hit.x, hit.y, hit.z].every(Number.isFinite);
    // Goes through the rays and not through the answer, so the count is right whatever came back:
    // for 3 rays and 2 hits, the third is null, and extra hits are ignored. Later batches would
    // shift otherwise.
    hits.push(...batch.map((_, index) => answer.hits[index]).map((hit) => (isHit(hit) ? hit : null)));
  }
  return hits;
}
