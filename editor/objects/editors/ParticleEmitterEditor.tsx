/*
 * Edits the settings of a particle emitter: the kind of particle, its look, and the ranges that
 * drive its motion and lifetime. Values are read from the emitter at each render, and changes are
 * written straight back through its setters, wrapped in `edit`. Small helpers build the repeated
 * number and color fields from the name of a value, which they turn into a getter and a setter.
 * The kind of particle decides which of the first fields are shown.
 */
import type { ParticleEmitterObject } from '@core/library';
import { ResourceSelectorWithThumbnail } from '@editor/pickers/resources/ResourceSelectorWithThumbnail';
import { ChoiceField, FlagField } from '@editor/properties/valueFields';
import { msg, t } from '@foundation/i18n';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { ResponsiveRowStack } from '@ui/layout/ResponsiveRowStack';
import { TutorialHints } from '@ui/status/TutorialHints';
import { getTutorialIdsForObjectType } from '../suggestedTutorials';
import type { ObjectEditorProps } from './ObjectEditorProps';
import { NumberField, RgbField, useConfigurationEdit } from './valueFields';

/** The names of the values that have a getter and a setter of this type. */
type ValueName<Value, Method = keyof ParticleEmitterObject> = Method extends `set${infer Name}`
  ? ParticleEmitterObject extends Record<`get${Name}`, () => Value>
    ? Name
    : never
  : never;

export function ParticleEmitterEditor(props: ObjectEditorProps<ParticleEmitterObject>) {
  const { objectConfiguration: emitter } = props;
  // Writes to the emitter go through this wrapper. A setter called outside of it would change the
  // emitter without going through the editor's common path for edits.
  const edit = useConfigurationEdit(props);
  // Read while rendering, so that importing the module doesn't need the `vn` global yet.
  const { Point, Line, Quad } = vn.ParticleEmitterObject;
  // Read again at each render: the fields below follow the stored type, not a local state.
  const type = emitter.getRendererType();

  // Builds a field from a name: `Flow` reads `getFlow()` and writes `setFlow()`.
  // `ValueName<number>` accepts only names with a setter and a getter that returns a number, so a
  // misspelled name doesn't compile. Values below `min` are raised to it: with a `min` of 0,
  // typing -5 stores 0. The default of -Infinity leaves the value as typed.
  const number = (name: ValueName<number>, label: string, { isInteger = false, min = -Infinity } = {}) => (
    <NumberField
      key={label}
      commitOnBlur
      allowDecimals={!isInteger}
      label={label}
      value={emitter[`get${name}`]()}
      onChange={(value) => edit(() => emitter[`set${name}`](Math.max(min, value)))}
    />
  );
  // Only turns off decimals in the field; it sets no minimum, which lets -1 through for an
  // infinite tank.
  const integer = (name: ValueName<number>, label: string) => number(name, label, { isInteger: true });
  // Colors travel as strings in both directions, so `ValueName<string>` limits the names to those
  // with a string getter.
  const color = (name: ValueName<string>, label: string) => (
    <RgbField
      label={label}
      value={emitter[`get${name}`]()}
      onChange={(value) => edit(() => emitter[`set${name}`](value))}
    />
  );

  // The keys of `choices` are strings, so the chosen value has to become a number again before it
  // is stored or compared with `Quad`. Call it inside `edit`, so that both writes count as one
  // change.
  function setType(value: string): void {
    emitter.setRendererType(Number(value));
    // Only images use a texture. Clearing it keeps the emitter from referring to a resource that
    // it no longer shows; going from an image to a line and back therefore means choosing the
    // image again.
    if (Number(value) !== Quad) emitter.setParticleTexture('');
  }

  // `RendererParam1` and `RendererParam2` change meaning with the type: the first is the size of a
  // circle, the length of a line or the width of an image. The number is kept on a switch, so a
  // circle of size 10 becomes a line of length 10. Only the image dimensions have a minimum here.
  return (
    <ColumnStack noMargin>
      {props.renderObjectNameField?.()}
      <TutorialHints tutorialIds={getTutorialIdsForObjectType(emitter.getType())} />
      <ChoiceField
        label={t('Particle type')}
        choices={{ [Point]: msg('Circle'), [Line]: msg('Line'), [Quad]: msg('Image') }}
        value={String(type)}
        onChange={(value) => edit(() => setType(value))}
      />
      {type === Point && number('RendererParam1', t('Size'))}
      {type === Line && (
        <ResponsiveRowStack noMargin>
          {number('RendererParam1', t('Lines length'))}
          {number('RendererParam2', t('Lines thickness'))}
        </ResponsiveRowStack>
      )}
      {type === Quad && (
        <ResourceSelectorWithThumbnail
          project={props.project}
          projectScopedContainersAccessor={props.projectScopedContainersAccessor}
          resourceKind="image"
          floatingLabelText={t('Select an image')}
          resourceName={emitter.getParticleTexture()}
          defaultNewResourceName={props.objectName}
          onChange={(name) => edit(() => emitter.setParticleTexture(name))}
        />
      )}
      {type === Quad && (
        <ResponsiveRowStack noMargin>
          {number('RendererParam1', t('Particles start width'), { min: 0 })}
          {number('RendererParam2', t('Particles start height'), { min: 0 })}
        </ResponsiveRowStack>
      )}
      <ResponsiveRowStack noMargin>
        {color('ParticleColor1', t('Particles start color'))}
        {integer('ParticleAlpha1', t('Start opacity (0-255)'))}
      </ResponsiveRowStack>
      <ResponsiveRowStack noMargin>
        {color('ParticleColor2', t('Particles end color'))}
        {integer('ParticleAlpha2', t('End opacity (0-255)'))}
      </ResponsiveRowStack>
      <FlagField
        label={t('Additive rendering')}
        value={emitter.isRenderingAdditive()}
        onChange={(isOn) => edit(() => (isOn ? emitter.setRenderingAdditive() : emitter.setRenderingAlpha()))}
      />
      <FlagField
        label={t('Delete when out of particles')}
        value={emitter.getDestroyWhenNoParticles()}
        onChange={(isOn) => edit(() => emitter.setDestroyWhenNoParticles(isOn))}
      />
      {integer('MaxParticleNb', t('Maximum number of particles displayed'))}
      <ResponsiveRowStack noMargin>
        {integer('Tank', t('Number of particles in tank (-1 for infinite)'))}
        {number('Flow', t('Flow of particles (particles/seconds)'))}
      </ResponsiveRowStack>
      <ResponsiveRowStack noMargin>
        {number('EmitterForceMin', t('Minimum emitter force applied on particles'))}
        {number('EmitterForceMax', t('Maximum emitter force applied on particles'))}
      </ResponsiveRowStack>
      <ResponsiveRowStack noMargin>
        {number('ConeSprayAngle', t('Spray cone angle (in degrees)'))}
        {number('ZoneRadius', t('Radius of the emitter'))}
      </ResponsiveRowStack>
      <ResponsiveRowStack noMargin>
        {number('ParticleGravityX', t('Gravity on particles on X axis'))}
        {number('ParticleGravityY', t('Gravity on particles on Y axis'))}
      </ResponsiveRowStack>
      <ResponsiveRowStack noMargin>
        {number('ParticleLifeTimeMin', t('Particle minimum lifetime (in seconds)'))}
        {number('ParticleLifeTimeMax', t('Particle maximum lifetime (in seconds)'))}
      </ResponsiveRowStack>
      <ResponsiveRowStack noMargin>
        {number('ParticleSize1', t('Particle start size (in percents)'))}
        {number('ParticleSize2', t('Particle end size (in percents)'))}
      </ResponsiveRowStack>
      <ResponsiveRowStack noMargin>
        {number('ParticleAngle1', t('Particle minimum rotation speed (degrees/second)'))}
        {number('ParticleAngle2', t('Particle maximum rotation speed (degrees/second)'))}
      </ResponsiveRowStack>
      {number('JumpForwardInTimeOnCreation', t('Jump forward in time on creation (in seconds)'))}
    </ColumnStack>
  );
}
