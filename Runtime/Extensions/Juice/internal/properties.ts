/*
 * Lists the settings of the Juice behaviors as plain rows: a name, a type, a default value and the
 * texts that describe it. Rows with the same group string belong under one heading, so these
 * strings have to match exactly. "as const" keeps the names and choices as literal types, while
 * "satisfies" checks each row without widening it.
 */
import type { PropertyRow } from '@core/tables/propertyTable';

/**
 * Both numbers are parts of 1, not percentages. With the default blink opacity of 0.2, pure blue
 * over black is drawn as 0;0;51, since 255 * 0.2 = 51.
 */
export const flashProperties = [
  { name: 'strength', type: 'number', value: 1, label: 'Flash strength (0 to 1, 1 = solid color)' },
  {
    name: 'blinkOpacity',
    type: 'number',
    value: 0.2,
    label: 'Opacity when blinking (0 = invisible, 1 = visible)',
  },
] as const satisfies PropertyRow[];

/**
 * The default pivot has to be spelled like one of its choices. With Bottom, an object 40 pixels
 * high that is squashed to half is drawn in its lower 20 pixels, while its real height stays 40.
 */
export const squashStretchProperties = [
  {
    name: 'pivot',
    type: 'string',
    value: 'Bottom',
    label: 'Squash around',
    description: 'Bottom keeps the feet on the ground (characters). Center for flying things and items.',
    choices: ['Bottom', 'Center', 'Top'],
  },
  { name: 'bounciness', type: 'number', value: 0.5, label: 'Bounciness (0 = smooth return, 1 = jelly)' },
] as const satisfies PropertyRow[];

/**
 * The number of ghosts and the fade time both limit the trail. By the defaults, 8 ghosts at 22
 * pixels span 176 pixels, but at 300 pixels per second a ghost is gone after 90 pixels, so a slow
 * object never reaches the maximum. Raising only one of the two may change nothing visible.
 */
export const trailProperties = [
  { name: 'activeAtStart', type: 'boolean', value: false, label: 'Leave a trail from the start' },
  { name: 'maxGhosts', type: 'number', value: 8, label: 'Number of ghosts (maximum)' },
  { name: 'spacing', type: 'number', value: 22, label: 'Spacing between ghosts (pixels)' },
  { name: 'lifetime', type: 'number', value: 0.3, label: 'Fade time (seconds)' },
  { name: 'startOpacity', type: 'number', value: 0.6, label: 'Opacity of a new ghost (0 to 1)' },
  {
    name: 'color',
    type: 'color',
    value: '120;200;255',
    label: 'Tint color',
    description: 'White keeps the colors of the sprite.',
  },
  { name: 'solid', type: 'boolean', value: false, label: 'Solid color silhouettes', group: 'Look' },
  { name: 'additive', type: 'boolean', value: false, label: 'Glow (additive blending)', group: 'Look' },
  { name: 'shrink', type: 'number', value: 0, label: 'Shrink while fading (0 to 1)', group: 'Look' },
] as const satisfies PropertyRow[];

/**
 * The defaults suit a character that walks sideways: it looks 120 pixels ahead horizontally but
 * not vertically, and aims 40 pixels above the object. An object centered at 1000;1000 thus starts
 * with the camera at 1000;960, and moving it down by 30 stays within the dead zone of 80. The
 * bounds are all 0, which leaves them off, because right has to be greater than left.
 */
export const smoothCameraProperties = [
  {
    name: 'layer',
    type: 'string',
    value: '',
    label: 'Layer of the camera (base layer if empty)',
    extraInfo: 'layer',
  },
  {
    name: 'smoothingX',
    type: 'number',
    value: 0.9,
    label: 'Horizontal smoothing (0 = locked, 0.95 = very smooth)',
    group: 'Follow',
  },
  {
    name: 'smoothingY',
    type: 'number',
    value: 0.9,
    label: 'Vertical smoothing (0 = locked, 0.95 = very smooth)',
    group: 'Follow',
  },
  { name: 'offsetX', type: 'number', value: 0, label: 'Horizontal offset (pixels)', group: 'Follow' },
  {
    name: 'offsetY',
    type: 'number',
    value: -40,
    label: 'Vertical offset (pixels, negative = camera higher)',
    group: 'Follow',
  },
  {
    name: 'lookAheadX',
    type: 'number',
    value: 120,
    label: 'Look ahead horizontally (pixels)',
    group: 'Look-ahead',
  },
  {
    name: 'lookAheadY',
    type: 'number',
    value: 0,
    label: 'Look ahead vertically when falling or rising (pixels)',
    group: 'Look-ahead',
  },
  {
    name: 'lookAheadSmoothing',
    type: 'number',
    value: 0.96,
    label: 'Look-ahead smoothing (0 = instant, 0.98 = slow)',
    group: 'Look-ahead',
  },
  {
    name: 'deadZoneWidth',
    type: 'number',
    value: 0,
    label: 'Dead zone width (pixels)',
    description: 'The object moves this much without moving the camera.',
    group: 'Dead zone',
  },
  {
    name: 'deadZoneHeight',
    type: 'number',
    value: 80,
    label: 'Dead zone height (pixels)',
    description: 'Avoids moving the camera at each small jump.',
    group: 'Dead zone',
  },
  {
    name: 'boundsLeft',
    type: 'number',
    value: 0,
    label: 'Level left',
    group: 'Level bounds (right > left to use them)',
  },
  {
    name: 'boundsTop',
    type: 'number',
    value: 0,
    label: 'Level top',
    group: 'Level bounds (right > left to use them)',
  },
  {
    name: 'boundsRight',
    type: 'number',
    value: 0,
    label: 'Level right',
    group: 'Level bounds (right > left to use them)',
  },
  {
    name: 'boundsBottom',
    type: 'number',
    value: 0,
    label: 'Level bottom',
    group: 'Level bounds (right > left to use them)',
  },
  {
    name: 'useZones',
    type: 'boolean',
    value: true,
    label: 'Stay inside "Camera zone" objects',
    group: 'Level bounds (right > left to use them)',
  },
  {
    name: 'snapAtStart',
    type: 'boolean',
    value: true,
    label: 'Start centered on the object',
    advanced: true,
  },
] as const satisfies PropertyRow[];

/**
 * A zone is an ordinary object that marks an area, so it would be drawn over the level if it
 * weren't hidden.
 */
export const cameraZoneProperties = [
  { name: 'hideAtStart', type: 'boolean', value: true, label: 'Hide the zone when the game runs' },
] as const satisfies PropertyRow[];
