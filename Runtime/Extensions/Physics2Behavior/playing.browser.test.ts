import { action, condition } from '@core/testing/writeEvents';
import { near } from '../../testing/near';
import { loadExtensions, plainImage, playCases, sprite } from '../../testing/playCases';
import * as extension from './JsExtension';

loadExtensions(extension);

const body = (name: string, image: string, content = {}) =>
  sprite(name, image, { name: 'Physics2', type: 'Physics2::Physics2Behavior', content });
const at = (name: string, x: number, y: number, width = 40, height = 40) => ({
  name,
  x,
  y,
  customSize: true,
  width,
  height,
});
const on = (object: string, name: string, ...values: (string | number)[]) =>
  action(`Physics2::${name}`, object, 'Physics2', ...values.map(String));
/** Both anchors are one point. */
const join = (
  name: string,
  first: string,
  second: string,
  [x, y]: [number, number],
  ...values: (string | number)[]
) => on(first, name, x, y, second, x, y, ...values);

const parts = {
  // A cart drives into a pendulum, which knocks a ball off its shelf, onto a seesaw.
  Cart: at('Cart', 20, 120, 90, 20),
  Flag: at('Flag', 55, 90, 10, 30),
  Front: at('Front', 80, 135, 30, 30),
  Back: at('Back', 20, 135, 30, 30),
  Bob: at('Bob', 200, 110, 30, 30),
  Ball: at('Ball', 250, 125),
  Seesaw: at('Seesaw', 220, 440, 260, 12),
  // The rest of the machine.
  Lift: at('Lift', 560, 300),
  Weight: at('Weight', 660, 300, 50, 50),
  Mill: at('Mill', 60, 300, 70, 10),
  Cog: at('Cog', 140, 300, 70, 10),
  Piston: at('Piston', 40, 450),
  Lantern: at('Lantern', 500, 60),
  Puck: at('Puck', 600, 100),
  Drone: at('Drone', 700, 100),
  Kite: at('Kite', 700, 200),
};
const round = ['Front', 'Back', 'Ball', 'Bob'];

playCases(
  {
    resources: [plainImage('wood', '#c85'), plainImage('stone', '#667')],
    scene: {
      objects: [
        body('Wall', 'stone', { bodyType: 'Static', friction: 1 }),
        body('Beam', 'stone', { bodyType: 'Static' }),
        ...Object.keys(parts).map((name) =>
          body(
            name,
            'wood',
            round.includes(name) ? { shape: 'Circle', friction: name === 'Ball' ? 0.3 : 2 } : {},
          ),
        ),
      ],
      instances: [
        at('Wall', 0, 165, 300, 20),
        at('Wall', 0, 560, 800),
        at('Beam', 0, 0, 800, 10),
        ...Object.values(parts),
      ],
    },
  },
  [
    {
      title: 'a machine with every kind of joint runs through',
      actions: {
        1: [
          join('AddWheelJoint', 'Cart', 'Front', [95, 150], 90, '', '', 'yes', 500, 5),
          join('AddWheelJoint', 'Cart', 'Back', [35, 150], 90, '', '', 'yes', 500, 5),
          join('AddWeldJoint', 'Cart', 'Flag', [60, 120]),
          on('Beam', 'AddDistanceJoint', 215, 10, 'Bob', 215, 125),
          join('AddRevoluteJointBetweenTwoBodies', 'Beam', 'Seesaw', [350, 446], 'yes', 0, -15, 15),
          on('Lift', 'AddPulleyJoint', 580, 320, 'Weight', 685, 325, 580, 10, 685, 10),
          on('Mill', 'AddRevoluteJoint', 95, 305, '', '', '', '', 'yes', 90, 10, 'Score'),
          on('Cog', 'AddRevoluteJoint', 175, 305),
          on('Mill', 'AddGearJoint', 'Score', 'Score + 1', 3),
          join('AddPrismaticJoint', 'Beam', 'Piston', [60, 470], 0, 'yes', 0, 0, 80, 'yes', 100, 20),
          on('Beam', 'AddRopeJoint', 520, 10, 'Lantern', 520, 80, 150),
          join('AddFrictionJoint', 'Beam', 'Puck', [620, 120], 10, 1),
          on('Beam', 'AddMotorJoint', 'Drone', 350, 60, 0, 100, 100, 0.3),
          on('Kite', 'AddMouseJoint', 720, 220),
        ],
      },
      frames: 180,
      values: [
        ['Ball.Y()', near(480, 100)],
        ['Abs(Seesaw.Angle())', near(15, 3)],
        ['Flag.X() - Cart.X()', near(35, 45)],
        ['Bob.DistanceToPosition(215, 10)', near(115, 2)],
        ['Lift.Y() + Weight.Y()', near(600, 3)],
        [condition('Physics2::Collision', 'Weight', 'Physics2', 'Wall'), true],
        [condition('Physics2::Collision', 'Lift', 'Physics2', 'Wall'), false],
        ['Cog.Physics2::AngularVelocity()', near(-30, 1)],
        ['Mill.Physics2::RevoluteJointMotorSpeed(Score)', 90],
        ['Piston.X()', near(120, 2)],
        ['Lantern.Y()', near(140, 2)],
        ['Puck.Y()', near(100, 1)],
        ['Drone.X()', near(730, 2)],
        ['Kite.Y()', near(200, 2)],
      ],
    },
  ],
);
