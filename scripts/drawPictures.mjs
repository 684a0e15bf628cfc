/**
 * Draws the images of objects, behaviors, events and instructions into `app/www/`, from the icons of the widget kit:
 * `node scripts/drawPictures.mjs`. What it draws is under version control: run it after a change of the table.
 */
import { mkdirSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { chromium } from 'playwright-core';
import { findBrowser } from './browser.mjs';

/**
 * The second entry of each row below picks a colour here, which draw sets as the stroke of the
 * whole icon. Rows in black write to files with "_black" in their names, and the coloured rows do
 * not. Changing a row between black and a colour therefore means renaming its files too, along
 * with whatever refers to them.
 */
const tones = {
  /** Inverted by dark themes. Their names say so. */
  black: '#000',
  blue: '#3d87d9',
  green: '#2f9e6e',
  orange: '#d9822b',
  purple: '#9a66d4',
  red: '#d65a5a',
};

/**
 * An icon, its tone and the files that show it.
 * @type {[icon: string, tone: keyof typeof tones, ...files: string[]][]}
 */
const pictures = [
  // Types of objects
  ['shapes', 'blue', 'res/types/object.png'],
  ['person-arms-spread', 'blue', 'JsPlatform/Extensions/sprite.svg'],
  ['grid-3x3', 'blue', 'JsPlatform/Extensions/tiled_sprite.svg'],
  ['frame', 'blue', 'JsPlatform/Extensions/panel_sprite.svg'],
  ['type', 'blue', 'CppPlatform/Extensions/texticon24.png'],
  ['letter-b', 'blue', 'JsPlatform/Extensions/bbcode24.png', 'JsPlatform/Extensions/bbcode32.png'],
  [
    'a-large-small',
    'blue',
    'JsPlatform/Extensions/bitmapfont24.png',
    'JsPlatform/Extensions/bitmapfont32.png',
  ],
  ['text-cursor-input', 'blue', 'JsPlatform/Extensions/text_input.svg'],
  ['keyboard', 'blue', 'CppPlatform/Extensions/textentry.png'],
  ['pencil', 'blue', 'CppPlatform/Extensions/primitivedrawingicon.png'],
  ['sparkles', 'orange', 'CppPlatform/Extensions/particleSystemicon.png'],
  [
    'film',
    'blue',
    'JsPlatform/Extensions/videoicon16.png',
    'JsPlatform/Extensions/videoicon24.png',
    'JsPlatform/Extensions/videoicon32.png',
  ],
  ['map', 'green', 'JsPlatform/Extensions/tile_map.svg'],
  [
    'brick-wall',
    'green',
    'JsPlatform/Extensions/tile_map_collision_mask24.svg',
    'JsPlatform/Extensions/tile_map_collision_mask32.svg',
  ],
  ['bone', 'blue', 'JsPlatform/Extensions/spine.svg'],
  ['box', 'purple', 'JsPlatform/Extensions/3d_box.svg', 'res/conditions/3d_box.svg'],
  ['rotate-3d', 'purple', 'JsPlatform/Extensions/3d_model.svg'],
  [
    'lightbulb',
    'orange',
    'CppPlatform/Extensions/lightIcon16.png',
    'CppPlatform/Extensions/lightIcon24.png',
    'CppPlatform/Extensions/lightIcon32.png',
    '../../Runtime/Extensions/Lighting/InGameEditor/LightIcon.png',
  ],
  // Behaviors
  ['puzzle', 'green', 'res/types/behavior.png'],
  ['footprints', 'green', 'CppPlatform/Extensions/platformerobjecticon.png'],
  ['layers-2', 'green', 'CppPlatform/Extensions/platformicon.png'],
  ['move', 'green', 'CppPlatform/Extensions/topdownmovementicon.png'],
  ['anchor', 'green', 'CppPlatform/Extensions/anchoricon.png'],
  ['hand-grab', 'green', 'CppPlatform/Extensions/draggableicon.png'],
  ['log-out', 'red', 'CppPlatform/Extensions/destroyoutsideicon.png'],
  ['lightbulb-off', 'orange', 'CppPlatform/Extensions/lightObstacleIcon32.png'],
  [
    'spline',
    'green',
    'JsPlatform/Extensions/tween_behavior24.png',
    'JsPlatform/Extensions/tween_behavior32.png',
  ],
  ['atom', 'red', 'JsPlatform/Extensions/physics3d.svg'],
  ['car', 'red', 'JsPlatform/Extensions/physics_car3d.svg'],
  ['person-arms-spread', 'red', 'JsPlatform/Extensions/physics_character3d.svg'],
  ['route', 'green', 'JsPlatform/Extensions/nav-mesh-character.svg'],
  ['construction', 'orange', 'JsPlatform/Extensions/nav-mesh-obstacle.svg'],
  [
    'ruler',
    'red',
    'JsPlatform/Extensions/distance_joint16.png',
    'JsPlatform/Extensions/distance_joint24.png',
  ],
  ['atom', 'red', 'res/physics32.png'],
  ['cog', 'red', 'JsPlatform/Extensions/gear_joint16.png', 'JsPlatform/Extensions/gear_joint24.png'],
  [
    'move-horizontal',
    'red',
    'JsPlatform/Extensions/prismatic_joint16.png',
    'JsPlatform/Extensions/prismatic_joint24.png',
  ],
  ['cable', 'red', 'JsPlatform/Extensions/pulley_joint16.png', 'JsPlatform/Extensions/pulley_joint24.png'],
  [
    'rotate-cw',
    'red',
    'JsPlatform/Extensions/revolute_joint16.png',
    'JsPlatform/Extensions/revolute_joint24.png',
  ],
  [
    'mouse-pointer-click',
    'red',
    'JsPlatform/Extensions/mouse_joint16.png',
    'JsPlatform/Extensions/mouse_joint24.png',
  ],
  ['life-buoy', 'red', 'JsPlatform/Extensions/wheel_joint16.png', 'JsPlatform/Extensions/wheel_joint24.png'],
  ['merge', 'red', 'JsPlatform/Extensions/weld_joint16.png', 'JsPlatform/Extensions/weld_joint24.png'],
  ['lasso', 'red', 'JsPlatform/Extensions/rope_joint16.png', 'JsPlatform/Extensions/rope_joint24.png'],
  [
    'grip-horizontal',
    'red',
    'JsPlatform/Extensions/friction_joint16.png',
    'JsPlatform/Extensions/friction_joint24.png',
  ],
  ['fan', 'red', 'JsPlatform/Extensions/motor_joint16.png', 'JsPlatform/Extensions/motor_joint24.png'],
  // Services
  ['link-horizontal', 'purple', 'JsPlatform/Extensions/blockchain.svg'],
  ['database', 'orange', 'JsPlatform/Extensions/firebase.png'],
  ['users', 'blue', 'JsPlatform/Extensions/multiplayer.svg'],
  ['store', 'blue', 'JsPlatform/Extensions/steam.svg'],
  ['scan', 'blue', 'JsPlatform/Extensions/take_screenshot32.png'],
  // What objects do
  ['plus', 'black', 'res/actions/create_black.svg', 'res/functions/create_black.svg'],
  ['trash', 'black', 'res/actions/delete_black.svg', 'res/functions/destroy_black.svg'],
  ['mouse-pointer-click', 'black', 'res/actions/pick_black.svg'],
  ['hash', 'black', 'res/actions/count_black.svg', 'res/functions/number_black.svg'],
  ['move', 'black', 'res/actions/position_black.svg'],
  ['rotate-cw', 'black', 'res/actions/rotate24_black.png'],
  ['scaling', 'black', 'res/actions/scale24_black.png', 'res/actions/scale_black.png'],
  ['move-horizontal', 'black', 'res/actions/scaleWidth24_black.png', 'res/actions/scaleWidth_black.png'],
  ['move-vertical', 'black', 'res/actions/scaleHeight24_black.png', 'res/actions/scaleHeight_black.png'],
  ['layers', 'black', 'res/actions/layer_black.svg'],
  ['eye', 'black', 'res/actions/visibility_black.svg'],
  ['wind', 'black', 'res/actions/force_black.svg'],
  ['carets-to-axis-dashed-vertical', 'blue', 'res/actions/flipX.png', 'res/actions/flipX24.png'],
  ['carets-to-axis-dashed-horizontal', 'blue', 'res/actions/flipY.png', 'res/actions/flipY24.png'],
  ['blend', 'purple', 'res/actions/opacity.png', 'res/actions/opacity24.png', 'res/conditions/opacity24.png'],
  [
    'clapperboard',
    'purple',
    'res/actions/animation.png',
    'res/actions/animation24.png',
    'res/conditions/animation.png',
    'res/conditions/animation24.png',
  ],
  ['palette', 'purple', 'res/actions/color.png', 'res/actions/color24.png'],
  ['wand-sparkles', 'black', 'res/actions/effect_black.svg'],
  ['layers-2', 'blue', 'res/actions/planicon.png', 'res/actions/planicon24.png'],
  ['star', 'orange', 'res/actions/star24.png'],
  ['squares-intersect', 'red', 'res/conditions/collision24.png'],
  ['mouse-pointer-2', 'blue', 'res/conditions/surObjet.png', 'res/conditions/surObjet24.png'],
  // Texts
  ['type', 'black', 'res/actions/text24_black.png', 'res/conditions/text24_black.png'],
  ['type', 'blue', 'res/actions/texte.png', 'res/actions/texte24.png'],
  ['case-sensitive', 'blue', 'res/actions/font.png', 'res/actions/font24.png', 'res/conditions/font24.png'],
  ['a-large-small', 'blue', 'res/actions/characterSize24.png', 'res/conditions/characterSize24.png'],
  ['text-align-center', 'blue', 'res/actions/textAlign.png', 'res/actions/textAlign24.png'],
  [
    'text-wrap',
    'black',
    'res/actions/wordWrap24_black.png',
    'res/actions/wordWrap_black.png',
    'res/conditions/wordWrap24_black.png',
    'res/conditions/wordWrap_black.png',
  ],
  ['baseline', 'black', 'res/conditions/outlineSize24_black.png'],
  // The rest of the game
  ['variable', 'black', 'res/actions/variable_black.svg'],
  ['clapperboard', 'black', 'res/actions/scene_black.svg'],
  ['timer', 'orange', 'res/actions/time.png', 'res/actions/time24.png'],
  ['pause', 'orange', 'res/actions/pauseTimer.png', 'res/actions/pauseTimer24.png'],
  [
    'video',
    'blue',
    'res/actions/camera.png',
    'res/actions/camera24.png',
    'res/conditions/camera.png',
    'res/conditions/camera24.png',
  ],
  ['keyboard', 'black', 'res/conditions/keyboard_black.svg'],
  ['mouse', 'blue', 'res/actions/mouse24.png'],
  ['pointer', 'black', 'res/conditions/touch_black.svg'],
  ['volume-2', 'black', 'res/actions/sound_black.svg'],
  ['eighth-notes', 'black', 'res/actions/music_black.svg'],
  ['save', 'green', 'res/actions/saveDown.svg'],
  ['folder-open', 'green', 'res/actions/saveUp.svg'],
  ['app-window', 'black', 'res/actions/window_black.svg'],
  ['calculator', 'black', 'res/actions/calculator_black.svg'],
  ['dices', 'black', 'res/actions/dice_black.svg'],
  ['split', 'black', 'res/conditions/logic_black.svg'],
  ['circle-question-mark', 'blue', 'res/unknown32.png'],
  // Events
  ['list-checks', 'black', 'res/events/standard_black.svg'],
  ['corner-down-right', 'black', 'res/events/else_black.svg'],
  ['message-square-text', 'black', 'res/events/comment_black.svg'],
  ['repeat', 'black', 'res/events/repeat_black.svg'],
  ['copy-check', 'black', 'res/events/foreach_black.svg'],
  ['list-tree', 'black', 'res/events/foreach_variable_black.svg'],
  ['refresh-cw', 'black', 'res/events/while_black.svg', 'res/functions/reload_black.svg'],
  ['folder', 'black', 'res/events/group_black.svg'],
  ['link', 'black', 'res/events/link_black.svg'],
  ['braces', 'black', 'res/events/javascript_black.svg'],
  // Functions made of events
  ['zap', 'black', 'res/functions/action_black.svg'],
  ['circle-question-mark', 'black', 'res/functions/condition_black.svg'],
  ['square-function', 'black', 'res/functions/expression_black.svg'],
  ['puzzle', 'black', 'res/functions/behavior_black.svg'],
  ['image', 'black', 'res/functions/object2d_black.svg'],
  ['box', 'black', 'res/functions/object3d_black.svg'],
  ['blocks', 'black', 'res/functions/extension_black.svg'],
  ['play', 'black', 'res/functions/activate_black.svg'],
  ['square', 'black', 'res/functions/deactivate_black.svg'],
  ['step-forward', 'black', 'res/functions/step_black.svg'],
  ['toggle-right', 'black', 'res/functions/boolean_black.svg'],
  ['file-image', 'black', 'res/functions/resource_black.svg'],
  ['quote', 'black', 'res/functions/string_black.svg'],
];

/** The rotation icon is a cursor, too, which needs exactly this size. */
const cursorSizes = new Map([['res/actions/rotate24_black.png', 24]]);

/**
 * @param {string} icon
 * @param {keyof typeof tones} tone
 * @param {number} size
 */
async function draw(icon, tone, size) {
  /** @type {{ __iconData: { node: [tag: string, attributes: Record<string, string>][] } }} */
  const { __iconData: data } = await import(`../node_modules/lucide-react/dist/esm/icons/${icon}.mjs`);
  // The icon's data is a list of elements, each a tag with its attributes. The key among them is
  // there for React's lists and is no attribute of SVG, so it is taken out. An element with the
  // tag "circle", an "r" of 10 and a key becomes a circle that has just the "r".
  const parts = data.node.map(([tag, { key: _key, ...attributes }]) => {
    // Values are written as they are, without escaping, so they must not contain double quotes.
    // Path data and numbers do not.
    const written = Object.entries(attributes).map(([name, value]) => ` ${name}="${value}"`);
    return `<${tag}${written.join('')} />`;
  });
  // The view box stays at 24 by 24 whatever the size, so a larger picture is the same drawing
  // scaled up: the stroke of 1.75 is 3.5 pixels wide at 48. Colour and stroke are set once on the
  // outer element, and the parts inherit them. The licence is a comment in the text, so SVG files
  // carry it along, while in the page for the PNG files it is invisible.
  return `<!-- @license lucide - ISC -->
<svg xmlns="http://www.w3.org/2000/svg" width="${size}" height="${size}" viewBox="0 0 24 24" fill="none" stroke="${tones[tone]}" stroke-width="1.75" stroke-linecap="round" stroke-linejoin="round">${parts.join('')}</svg>
`;
}

/**
 * A missing browser is turned from null into undefined, which leaves the choice of the executable
 * to Playwright. Chromium does not start as root on Linux with its sandbox on, as is common in
 * containers; the argument turns it off. The browser has to be there even if only SVG files have
 * changed, because the whole table is drawn in each run.
 */
const browser = await chromium.launch({ executablePath: findBrowser() ?? undefined, args: ['--no-sandbox'] });
/**
 * One page is used for the PNG files, one after the other. The steps below are awaited in turn for
 * that reason: drawing two files at once would mix up their sizes and contents.
 */
const page = await browser.newPage();
// The first two entries are the icon and the tone, and whatever follows is a file to write. An
// icon is drawn anew for each file, since the size can differ, but its module is loaded just once.
// A path that stands in two rows would end up with the picture of the later one. Files are written
// as the loop goes, so an unknown icon name stops the run with the earlier pictures already
// replaced.
for (const [icon, tone, ...files] of pictures)
  for (const file of files) {
    // Relative to the working directory, so the script must be started from the root of the
    // repository, unlike the import of the icons, which is relative to the script. Joining also
    // resolves steps upwards: the light icon that begins with "../../Runtime" leaves app/www and
    // lands in the Runtime folder beside app.
    const target = join('app/www', file);
    // Creates missing parent folders and accepts those that exist, so a new row may name a new
    // folder.
    mkdirSync(dirname(target), { recursive: true });
    // The ending of the file decides how it is made. An SVG is the drawn text itself and needs no
    // browser. Other files go through a screenshot, whose format Playwright takes from the ending
    // as well.
    if (file.endsWith('.svg')) {
      // The grid of the icons, at which one unit is one pixel. Vectors scale to any size, so
      // numbers in the names of SVG files change nothing: the collision masks with 24 and 32 get
      // the same content.
      writeFileSync(target, await draw(icon, tone, 24));
      continue;
    }
    // Numbers in the names do not set the size here either: opacity.png and opacity24.png are both
    // 48 pixels wide. An exception needs an entry in the map above under exactly the path that the
    // table has, as the rotation icon does with 24.
    const size = cursorSizes.get(file) ?? 48;
    // The screenshot shows the visible area, so this is what sets the size of the file. It matches
    // the icon, which leaves neither a border nor a cut.
    await page.setViewportSize({ width: size, height: size });
    // Without the margin of 0, the browser's default one would push the icon to the right and
    // down, and its far edges would fall outside the picture.
    await page.setContent(`<body style="margin: 0">${await draw(icon, tone, size)}`);
    // Keeps the background transparent, where the page would otherwise be white. The icons are
    // only strokes, so they would show as white squares on a dark theme.
    await page.screenshot({ path: target, omitBackground: true });
  }
// The open browser would otherwise keep the script from ending after the last picture.
await browser.close();
