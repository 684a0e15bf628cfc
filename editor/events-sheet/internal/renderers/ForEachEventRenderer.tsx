/*
 * Renders an event that repeats for each instance of an object as a sentence whose parts are
 * edited in place. ForEachEventRenderer builds the sentence and hands it as children to
 * StandardEventRenderer, along with its own props. The order expression of the loop decides how
 * much is shown: while it is empty there is only the ordering select, and once it has text
 * OrderingDetails adds the expression, the direction and the limit. The selects change the loop
 * through editEvent, addOrdering or removeOrdering, while the text fields give EventFieldPart
 * functions to read and write it.
 */
import type { ForEachEvent, ObjectsContainersList } from '@core/library';
import { i18n, type MessageDescriptor, msg, Trans, t } from '@foundation/i18n';
import { useSheet } from '../model/useSheet';
import { editEvent } from '../operations/history';
import { addOrdering, getOrderedObjectName, removeOrdering } from '../operations/loops';
import { useRowView, useTreeView } from '../tree/viewContexts';
import type { EventRendererProps } from './EventRenderersRegistry';
import { EventLabel, NumberExpression } from './loopEvents';
import { EventFieldPart, InvalidParameterValue, MissingParameterValue } from './SentencePart';
import { StandardEventRenderer } from './standardEvents';

interface Option {
  value: string;
  label: string;
}

interface InlineSelectProps {
  name: string;
  value: string;
  options: Option[];
  /**
   * Listed in a group of their own, but choosing one calls onChange with its value just like the
   * other options. The visible text is looked up in options only, so an example can't be the
   * current value.
   */
  examples?: Option[];
  onChange(value: string): void;
}

const renderOption = ({ value, label }: Option) => (
  <option key={value} value={value}>
    {label}
  </option>
);

/** Reads as a part of the sentence: the native select lies invisibly over the chosen text. */
const InlineSelect = ({ name, value, options, examples, onChange }: InlineSelectProps) => (
  <span className="inline-select selectable">
    <span aria-hidden="true">{options.find((option) => option.value === value)?.label}</span>
    <select aria-label={name} value={value} onChange={({ target }) => onChange(target.value)}>
      {options.map(renderOption)}
      {examples && <optgroup label={t('Examples')}>{examples.map(renderOption)}</optgroup>}
    </select>
  </span>
);

/**
 * Keyed by the type of the behavior, not by the name it has on the object. The labels are only
 * marked with msg here and get translated when the examples are built, so they follow the language
 * in use then.
 */
const behaviorPresets = new Map<string, [label: MessageDescriptor, expression: string]>([
  ['Health::Health', [msg('order by highest health'), 'Health()']],
  ['FireBullet::FireBullet', [msg('order by highest ammo'), 'AmmoQuantity()']],
  ['Physics2::Physics2Behavior', [msg('order by physics speed'), 'LinearVelocity()']],
  ['Physics3D::Physics3DBehavior', [msg('order by physics speed'), 'LinearVelocityLength()']],
]);

function getOrderingExamples(objects: ObjectsContainersList, name: string): Option[] {
  // The name may be empty or belong to no object, and then only the two general examples are
  // offered.
  const behaviors = objects.hasObjectOrGroupNamed(name)
    ? objects.getBehaviorsOfObject(name, true).toJSArray()
    : [];
  return [
    { value: `${name}.SomeVariable`, label: t('order by highest variable') },
    { value: `${name}.Distance(OtherObject)`, label: t('order by distance to another object') },
    ...behaviors.flatMap((behavior) => {
      // Behaviors without a preset add nothing, as flatMap drops the empty array. For an object
      // Enemy with a behavior named Life of type Health::Health, the value becomes
      // "Enemy.Life::Health()".
      const preset = behaviorPresets.get(objects.getTypeOfBehaviorInObjectOrGroup(name, behavior, true));
      return preset ? { value: `${name}.${behavior}::${preset[1]}`, label: i18n._(preset[0]) } : [];
    }),
  ];
}

function OrderingDetails({ loop }: { loop: ForEachEvent }) {
  // Rendered only while the loop has an order expression, so emptying that expression takes the
  // direction and the limit off the screen too.
  const sheet = useSheet();
  return (
    <>
      {' '}
      <EventFieldPart
        className="number"
        title={t(
          'Expression used to sort instances before iterating. It will be evaluated for each instance.',
        )}
        field={{
          type: 'number',
          keepsOnEscape: true,
          get: () => loop.getOrderBy(),
          set: (text) => loop.setOrderBy(text),
        }}
      >
        <NumberExpression expression={loop.getOrderByExpression()} />
      </EventFieldPart>
      {' ('}
      <InlineSelect
        name={t('Direction')}
        value={loop.getOrder()}
        options={[
          { value: 'asc', label: t('ascending') },
          { value: 'desc', label: t('descending') },
        ]}
        onChange={(order) => editEvent(sheet, loop, () => loop.setOrder(order === 'desc' ? 'desc' : 'asc'))}
      />
      {', '}
      <EventFieldPart
        className="number"
        title={
          loop.getLimit()
            ? t('This event will be repeated only for the first instances, up to this limit.')
            : t('This event will be repeated for all instances.')
        }
        field={{
          type: 'number',
          keepsOnEscape: true,
          // An empty limit means that all instances are visited; the title and the text of the
          // field both depend on it.
          get: () => loop.getLimit(),
          set: (text) => loop.setLimit(text),
        }}
      >
        {loop.getLimit() ? (
          <>
            {t('limit:')} <NumberExpression expression={loop.getLimitExpression()} />
          </>
        ) : (
          t('no limit')
        )}
      </EventFieldPart>
      )
    </>
  );
}

export function ForEachEventRenderer(props: EventRendererProps) {
  const loop = vn.asForEachEvent(props.event);
  const sheet = useSheet();
  const { renderObjectThumbnail } = useTreeView();
  // Taken from the row, so that the object is looked up among those this event can use.
  const objects = useRowView().projectScopedContainers.getObjectsContainersList();
  const name = loop.getObjectToPick();

  // Besides the two fixed choices, the value is an example, which is itself the order expression
  // to set. Afterwards the select shows "ordered by" again, because its value only tells whether
  // there is an expression; the expression appears in OrderingDetails.
  const chooseOrdering = (choice: string) => {
    if (choice === 'any') return removeOrdering(sheet, loop);
    if (choice === 'orderBy') return addOrdering(sheet, loop);
    // Expression and direction change within one edit. The direction is set to descending because
    // the examples speak of the highest value first.
    editEvent(sheet, loop, () => {
      loop.setOrderBy(choice);
      loop.setOrder('desc');
    });
  };
  // Three cases are shown: no name gives the placeholder, a name known as an object or group is
  // plain text, and an unknown name is marked as invalid but stays readable and editable.
  const object = (
    <EventFieldPart
      className="name-and-icon-container object"
      field={{ type: 'object', get: () => loop.getObjectToPick(), set: (text) => loop.setObjectToPick(text) }}
    >
      {renderObjectThumbnail(name)}
      {!name && <MissingParameterValue>{t('<Select an object>')}</MissingParameterValue>}
      {name &&
        (objects.hasObjectOrGroupNamed(name) ? name : <InvalidParameterValue>{name}</InvalidParameterValue>)}
    </EventFieldPart>
  );
  return (
    <StandardEventRenderer {...props}>
      <EventLabel disabled={props.disabled}>
        <Trans id="Repeat for each instance of <0/>" components={{ 0: object }} />{' '}
        <InlineSelect
          name={t('Ordering')}
          value={loop.getOrderBy() ? 'orderBy' : 'any'}
          options={[
            { value: 'any', label: t('(default order)') },
            { value: 'orderBy', label: t('ordered by') },
          ]}
          examples={getOrderingExamples(objects, getOrderedObjectName(loop))}
          onChange={chooseOrdering}
        />
        {loop.getOrderBy() && <OrderingDetails loop={loop} />}:
      </EventLabel>
    </StandardEventRenderer>
  );
}
