/*
 * Puts the game together as one project with a single scene: the world gives the objects, their
 * places and the 3D layer, the rules give the events, and the texts are made here. Rules, texts
 * and variables find each other by name, so a name has to change everywhere at once. "Best" and
 * "HasPlayed" belong to the project and outlast a restart of the scene, which is how the title is
 * skipped the second time. The variables of the scene begin again with the values given here.
 */
import type { JsonRecord } from '@core/serialization/json';
import '../../loadExtensions';
import { anchored, centeredText, instance, text, variables } from '../../records';
import { panoramaFiles } from '../../skies';
import type { Game } from '../Game';
import { rules } from './rules';
import { instances, layer, objects, objectsGroups } from './world';

/**
 * Belongs to the project, unlike the other texts, which are objects of the scene. Its place is
 * still given among the instances of the scene.
 */
const titleText = text(
  'TitleText',
  { text: 'Airfield Drift', characterSize: 143, textAlignment: 'center', outlineThickness: 14 },
  [anchored('Center', 'Top')],
);

/**
 * The rules write the score, nuts, time and speed anew in each frame, so those strings hardly
 * matter in play. The hint and the line about driving again are shown as they stand here.
 */
const texts: readonly JsonRecord[] = [
  centeredText(
    'Bottom',
    'HintText',
    34,
    'Arrow keys to drive, Space to slide\nor point where the car shall go',
  ),
  text('ScoreText', { text: '0', characterSize: 54 }, [anchored('Left', 'Top')]),
  text('NutText', { text: '20', characterSize: 40, color: '255;205;70' }, [anchored('Left', 'Top')]),
  centeredText('Top', 'TimeText', 64, '90'),
  centeredText('Top', 'DriftText', 46, '', '255;205;70'),
  text('SpeedText', { text: '0 km/h', characterSize: 40, textAlignment: 'right' }, [
    anchored('Right', 'Bottom'),
  ]),
  centeredText('Top', 'ResultText', 110),
  centeredText('Top', 'PointsText', 46),
  centeredText('Bottom', 'AgainText', 34, 'Press Space or tap to drive again'),
];

/**
 * Places a text by its upper left corner. The centered ones share the middle x 640, as in 40 +
 * 1200 / 2 or 260 + 760 / 2, so a new width needs a new x.
 */
const write = (name: string, layerName: string, x: number, y: number, width: number, height: number) =>
  instance(name, x, y, { layer: layerName, width, height });

/**
 * Other driving worlds are made from a copy of this one. So some names stay as they are: "TitleText", "GroundRunway",
 * "GroundGrass", "Hills", "Cone", and the variables "NutPoints", "DriftRate" and "Look".
 */
export const airfieldDrift: Game = {
  slug: 'airfield-drift',
  name: 'Airfield Drift',
  extraFiles: panoramaFiles,
  project: {
    firstLayout: 'Airfield',
    properties: { sizeOnStartupMode: 'scaleOuter' },
    variables: variables({ NutPoints: 500, DriftRate: 200, Best: 0, HasPlayed: false }),
    objects: [titleText],
    layouts: [
      {
        name: 'Airfield',
        editorSettings: { gameEditorMode: 'embedded-game' },
        ...{ r: 240, v: 150, b: 120 },
        variables: variables({
          Look: 0,
          Part: 'Title',
          TimeLeft: 90,
          Score: 0,
          NutsLeft: 0,
          Gas: 0,
          Turn: 0,
          Speed: 0,
          Steering: 0,
          Course: 0,
          Slide: 0,
          Grip: 7,
          Drag: 0.5,
          DriftPoints: 0,
          View: -150,
          Distance: 820,
        }),
        objects: [...objects, ...texts],
        objectsGroups,
        layers: [layer, { name: 'Score' }, { name: 'Title' }, { name: 'End', visibility: false }],
        instances: [
          ...instances,
          write('TitleText', 'Title', 40, 90, 1200, 180),
          write('HintText', 'Title', 260, 590, 760, 90),
          write('ScoreText', 'Score', 32, 20, 400, 70),
          write('NutText', 'Score', 32, 84, 400, 60),
          write('TimeText', 'Score', 440, 16, 400, 80),
          write('DriftText', 'Score', 340, 150, 600, 60),
          write('SpeedText', 'Score', 900, 648, 350, 50),
          write('ResultText', 'End', 40, 170, 1200, 140),
          write('PointsText', 'End', 260, 330, 760, 60),
          write('AgainText', 'End', 260, 600, 760, 50),
        ],
        events: [...rules],
      },
    ],
  },
  played: [
    [['ArrowUp'], 130],
    [['ArrowUp', 'ArrowRight'], 48],
  ],
};
