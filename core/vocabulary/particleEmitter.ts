/*
 * Describes the particle emitter as data: one condition, several actions and a set of number
 * properties, split into a group for the emission and a group for the particles themselves.
 * Nothing is simulated here; the condition and the actions name the runtime method to run in their
 * call field, as a string. The number properties are all built through one small helper, which
 * marks them the same way, and the exported constant gathers everything under one object type.
 */
import { ParticleEmitterObject } from '../model/objects/ParticleEmitterObject';
import { color, number } from '../tables/parameters';
import type { ExtensionDeclaration } from './declarations';
import { advanced, numberProperty } from './entries';

const icon = 'CppPlatform/Extensions/particleSystemicon.png';

/**
 * Adds the advanced options to a number property, so that the settings below need not repeat them:
 * setting('Flow', 'Flow of particles', 'Particles per second') becomes numberProperty with the
 * same three texts and advanced as the fourth argument. The first argument repeats the key that
 * the result is stored under, and nothing here ties the two together, so keep them equal when
 * adding one.
 */
const setting = (property: string, name: string, label: string) =>
  numberProperty(property, name, label, advanced);

/**
 * Tank spreads the result of setting first and writes its own subject and sentence after it. The
 * order matters, because later keys win in an object literal: with the spread last, a subject from
 * the helper would replace the one that explains -1. In the sentences, a name in braces such as
 * {duration} matches a key in parameters, while {object} has no entry there.
 */
export const particleEmitter: ExtensionDeclaration = {
  name: 'ParticleSystem',
  fullName: 'Particles',
  help: 'Fire, smoke, sparks, explosions and the like.',
  category: 'Visual effect',
  icon,
  helpPath: '/objects/particles_emitter',
  hasPrefix: true,
  objects: {
    ParticleEmitter: {
      name: 'Particle emitter',
      help: 'Many small particles, for fire, smoke, sparks, explosions and the like.',
      icon,
      category: 'Visual effect',
      helpPath: '/objects/particles_emitter',
      behaviors: ['EffectCapability::EffectBehavior'],
      // Builds a new configuration on each call, so that emitters need not share one.
      configuration: () => new ParticleEmitterObject(),
      sections: [
        {
          group: 'Emission',
          icon,
          conditions: {
            NoMoreParticles: {
              name: 'No more particles',
              help: 'Check if all particles have been sent out and have disappeared.',
              sentence: '{object} has no more particles',
              call: 'hasNoMoreParticles',
            },
          },
          actions: {
            StartEmission: {
              name: 'Start emission',
              help: 'Let a stopped emitter send out particles again.',
              sentence: 'Start the emission of {object}',
              call: 'startEmission',
            },
            StopEmission: {
              name: 'Stop emission',
              help: 'Send out no more particles. Those already on the scene fade away by themselves.',
              sentence: 'Stop the emission of {object}',
              call: 'stopEmission',
            },
            Recreate: {
              name: 'Restart',
              help: 'Remove the particles and start again with a full tank.',
              sentence: 'Restart {object}',
              call: 'recreateParticles',
            },
            JumpForwardInTime: {
              name: 'Skip ahead',
              help: 'Show the particles as they would be some seconds later, such as smoke that has been rising for a while.',
              sentence: 'Skip {object} ahead by {duration} seconds',
              parameters: { duration: number('Duration (in seconds)') },
              call: 'jumpForwardInTime',
            },
          },
          values: {
            Flow: setting('Flow', 'Flow of particles', 'Particles per second'),
            Tank: {
              ...setting('Tank', 'Particles in the tank', 'Number of particles'),
              subject: 'the number of particles in the tank (-1 for endless ones)',
              sentence: 'the number of particles in the tank',
            },
            EmitterForceMin: setting('EmitterForceMin', 'Minimum emission force', 'Force'),
            EmitterForceMax: setting('EmitterForceMax', 'Maximum emission force', 'Force'),
            ConeSprayAngle: setting('ConeSprayAngle', 'Spray angle', 'Angle (in degrees)'),
            ZoneRadius: setting('ZoneRadius', 'Emission radius', 'Radius (in pixels)'),
          },
        },
        {
          group: 'Particles',
          icon,
          values: {
            ParticleGravityX: setting('ParticleGravityX', 'Gravity on X axis', 'Gravity'),
            ParticleGravityY: setting('ParticleGravityY', 'Gravity on Y axis', 'Gravity'),
          },
          actions: {
            SetStartColor: {
              name: 'Start color',
              help: 'Change the color that particles start with.',
              sentence: 'Change the start color of the particles of {object} to {color}',
              parameters: { color: color('Color') },
              call: 'setParticleColor1',
            },
            SetEndColor: {
              name: 'End color',
              help: 'Change the color that particles end with.',
              sentence: 'Change the end color of the particles of {object} to {color}',
              parameters: { color: color('Color') },
              call: 'setParticleColor2',
            },
          },
        },
      ],
    },
  },
};
