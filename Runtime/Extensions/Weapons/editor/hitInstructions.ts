import { choice, expression, objects, text, yesNo } from '@core/tables/parameters';
import type { Section } from '@core/tables/sections';
import { surfaceNames } from '../../internal/surfaces';

export const icon = 'res/actions/star24.png';

export const hitInstructions: Section[] = [
  {
    group: 'Hits',
    icon,
    tools: 'weapons',
    conditions: {
      ObjectHit: {
        name: 'An object was hit',
        help: 'Picks the objects hit by a weapon (or an explosion, or the "Damage" action) this frame. The hit expressions then give where, how hard and from where it was hit. For enemies: use it with the enemy objects to make them react (their "Shootable" behavior already handles the health).',
        sentence: '{object} was hit by a weapon (weapon: {onlyByThisWeapon})',
        parameters: {
          object: objects('Object'),
          onlyByThisWeapon: text('Only by this weapon (name, optional)', '""'),
        },
        call: 'objectWasHit',
      },
      ObjectKilled: {
        name: 'An object was destroyed',
        help: 'Picks the objects whose "Shootable" health reached 0 this frame.',
        sentence: '{object} was destroyed by a weapon (weapon: {onlyByThisWeapon})',
        parameters: {
          object: objects('Object'),
          onlyByThisWeapon: text('Only by this weapon (name, optional)', '""'),
        },
        call: 'objectWasKilled',
      },
      RaycastHits: {
        name: 'A ray hits an object',
        help: 'Casts a ray in the 3D scene and picks the object it hits first, if it is one of these objects (line of sight for enemies, lasers...).',
        sentence:
          'A ray from {fromX};{fromY};{fromZ} toward {directionX};{directionY};{directionZ} hits {object} first (max distance {maximumDistance})',
        parameters: {
          object: objects('Object'),
          fromX: expression('From X'),
          fromY: expression('From Y'),
          fromZ: expression('From Z'),
          directionX: expression('Direction X'),
          directionY: expression('Direction Y'),
          directionZ: expression('Direction Z'),
          maximumDistance: expression('Maximum distance (0 = no limit)', '0'),
          layer: { type: 'layer', label: 'Layer (base layer if empty)', default: '""' },
        },
        call: 'raycastHitsObject',
      },
      HitWasWeakSpot: {
        name: 'The hit was in a weak spot',
        help: 'Checks if the object picked by "An object was hit" (or "An object was destroyed") was hit in a weak spot, like the head of an enemy (see the "Weak spot" settings of the Enemy behavior).',
        sentence: 'The hit was in a weak spot',
        call: 'hitWasWeakSpot',
      },
    },
    actions: {
      DamageObjects: {
        name: 'Damage objects',
        help: 'Damages objects like a hit (their "Shootable" behavior reacts, and "An object was hit" sees it): traps, lava, enemy attacks on the player.',
        sentence: 'Damage {objects} by {damage} from {fromX};{fromY};{fromZ}',
        parameters: {
          objects: objects('Objects'),
          damage: expression('Damage'),
          fromX: expression('From X (for the knockback direction)'),
          fromY: expression('From Y'),
          fromZ: expression('From Z'),
        },
        call: 'damageObjects',
      },
    },
    numbers: {
      HitDamage: {
        name: 'Damage of the hit',
        help: 'Damage dealt to the object picked by "An object was hit" this frame (pellets add up).',
        call: 'hitDamage',
      },
      HitX: { name: 'Hit X position', help: 'Where the picked object was hit (X).', call: 'hitX' },
      HitY: { name: 'Hit Y position', help: 'Where the picked object was hit (Y).', call: 'hitY' },
      HitZ: { name: 'Hit Z position', help: 'Where the picked object was hit (Z).', call: 'hitZ' },
      HitNormalX: { name: 'Hit normal X', help: 'Direction the hit surface faces (X).', call: 'hitNormalX' },
      HitNormalY: { name: 'Hit normal Y', help: 'Direction the hit surface faces (Y).', call: 'hitNormalY' },
      HitNormalZ: { name: 'Hit normal Z', help: 'Direction the hit surface faces (Z).', call: 'hitNormalZ' },
      HitDirectionX: {
        name: 'Shot direction X',
        help: 'Direction of the shot that hit (X), for knockback.',
        call: 'hitDirectionX',
      },
      HitDirectionY: {
        name: 'Shot direction Y',
        help: 'Direction of the shot that hit (Y).',
        call: 'hitDirectionY',
      },
      HitDirectionZ: {
        name: 'Shot direction Z',
        help: 'Direction of the shot that hit (Z).',
        call: 'hitDirectionZ',
      },
      HitDistance: {
        name: 'Hit distance',
        help: 'Distance between the shooter and the hit.',
        call: 'hitDistance',
      },
      HitsCount: {
        name: 'Hits this frame',
        help: 'Number of hits (all objects) this frame.',
        call: 'hitsCount',
      },
      HitWeakSpot: {
        name: 'Hit in a weak spot',
        help: '1 if the picked object was hit in a weak spot this frame (the head of an enemy), else 0.',
        call: 'hitWeakSpot',
      },
    },
    texts: {
      HitWeapon: {
        name: 'Weapon of the hit',
        help: 'Name of the weapon that hit the picked object.',
        call: 'hitWeapon',
      },
    },
  },
  {
    group: 'Effects',
    icon,
    tools: 'weapons',
    actions: {
      CreateExplosion: {
        name: 'Create an explosion',
        help: 'An explosion: fireball, smoke, sparks, light, shake, damage with falloff to shootable objects in sight, and a push for players and physics objects (explosive barrels, mines).',
        sentence: 'Explosion at {x};{y};{z}: radius {radius}, damage {damageAtTheCenter}, push {push}',
        parameters: {
          x: expression('X'),
          y: expression('Y'),
          z: expression('Z'),
          radius: expression('Radius (pixels)', '160'),
          damageAtTheCenter: expression('Damage at the center', '100'),
          push: expression('Push (pixels per second at the center)', '700'),
          sound: { type: 'soundfile', label: 'Sound (optional)', default: '' },
          layer: { type: 'layer', label: 'Layer (base layer if empty)', default: '""' },
        },
        call: 'createExplosion',
      },
      ImpactEffect: {
        name: 'Show an impact effect',
        help: 'Shows a bullet impact (particles and a bullet hole) on a surface, without any damage.',
        sentence: 'Impact on {surface} at {x};{y};{z} (normal {normalX};{normalY};{normalZ})',
        parameters: {
          surface: { ...choice('Surface', surfaceNames, '"Concrete"'), isOptional: false },
          x: expression('X'),
          y: expression('Y'),
          z: expression('Z'),
          normalX: expression('Normal X (direction the surface faces)', '0'),
          normalY: expression('Normal Y', '0'),
          normalZ: expression('Normal Z', '1'),
          strength: expression('Strength (1 = a bullet)', '1'),
          layer: { type: 'layer', label: 'Layer (base layer if empty)', default: '""' },
        },
        call: 'impactEffect',
      },
      ShowHitMarker: {
        name: 'Show a hit marker',
        help: 'Shows the hit marker of the crosshair (when health is handled by events instead of the "Shootable" behavior).',
        sentence: 'Show a hit marker (kill: {itWasAKill}, weak spot: {itWas})',
        parameters: {
          itWasAKill: yesNo('It was a kill (red marker)', 'no'),
          itWas: yesNo('It was in a weak spot (yellow marker)', 'no'),
        },
        call: 'showHitMarker',
      },
    },
  },
];
