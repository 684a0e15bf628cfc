/*
 * Shows the full-size form fields in their usual states: filled, empty, with help, wrong, disabled
 * and without margin. Three values live in state and are shared between examples, so an edit in
 * one field shows up in the others bound to the same value. Fields given a defaultValue keep their
 * own text instead, and this component never learns of it. The options and suggestions are built
 * once, outside the component, and reused by each render.
 */
import { msg } from '@foundation/i18n';
import { useState } from 'react';
import { RaisedButton } from '../../buttons/RaisedButton';
import { AutocompleteField } from '../../fields/AutocompleteField';
import { ColorField } from '../../fields/ColorField';
import { InlineRenameInput } from '../../fields/InlineRenameInput';
import { SelectField } from '../../fields/SelectField';
import { SelectOption } from '../../fields/SelectOption';
import { SemiControlledTextField } from '../../fields/SemiControlledTextField';
import { TextField } from '../../fields/TextField';
import { TextFieldWithButtonRow } from '../../fields/TextFieldWithButtonRow';
import { Example } from '../Example';

/**
 * The same elements are children of four select fields, which works because React elements are
 * immutable descriptions. They need keys since they are passed as an array.
 */
const options = [
  <SelectOption key="2d" value="2d" label={msg('2D game')} />,
  <SelectOption key="3d" value="3d" label={msg('3D game')} />,
];
/**
 * Without "as const" the type of the separator would widen to string and no longer tell it apart
 * from a text entry. The last entry carries its wording in translatableValue instead of text.
 */
const suggestions = [
  { text: 'Player', value: 'Player' },
  { text: 'Platform', value: 'Platform' },
  { type: 'separator' as const },
  { text: '', value: '', translatableValue: msg('Create a new object') },
];

export function Fields() {
  // Bound to three fields with two callback shapes: TextField passes the event first and the text
  // second, while SemiControlledTextField passes the text alone, so setName can be handed over
  // directly. The latter has commitOnBlur, so its edits are meant to reach the other two when it
  // loses focus.
  const [name, setName] = useState('Space Runner');
  // Shared by two select fields, whose callback gives the new value as its third argument. The
  // "Unknown value" example uses "4d" instead, which matches neither option.
  const [kind, setKind] = useState('2d');
  // "Pla" begins both "Player" and "Platform", so the starting text fits two suggestions.
  const [object, setObject] = useState('Pla');
  // The text of the multiline field stands in braces because a quoted JSX attribute does not treat
  // \n as a line break.
  return (
    <>
      <Example title="TextField">
        <TextField floatingLabelText="Name" value={name} onChange={(_event, text) => setName(text)} />
        <TextField floatingLabelText="Empty" translatableHintText={msg('Search')} />
        <TextField
          floatingLabelText="With help"
          floatingLabelFixed
          helperMarkdownText="Shown to **players**."
        />
        <TextField floatingLabelText="Wrong" defaultValue="12a" errorText="This is not a number." />
        <TextField floatingLabelText="Disabled" defaultValue="Can't be changed" disabled />
        <TextField floatingLabelText="Password" type="password" defaultValue="secret" />
        <TextField hintText="Without label" />
        <TextField floatingLabelText="Several lines" multiline rows={2} defaultValue={'One\nTwo'} />
      </Example>
      <Example title="Without margin">
        <TextField
          margin="none"
          floatingLabelText="Name"
          value={name}
          onChange={(_event, text) => setName(text)}
        />
        <TextField margin="none" hintText="Without label" />
        <SelectField margin="none" value={kind} onChange={(_event, _index, value) => setKind(value)}>
          {options}
        </SelectField>
      </Example>
      <Example title="SemiControlledTextField">
        <SemiControlledTextField
          floatingLabelText="Commits on blur"
          commitOnBlur
          value={name}
          onChange={setName}
        />
      </Example>
      <Example title="SelectField">
        <SelectField
          floatingLabelText="Kind"
          value={kind}
          onChange={(_event, _index, value) => setKind(value)}
          helperMarkdownText="Can be changed later."
        >
          {options}
        </SelectField>
        <SelectField floatingLabelText="Unknown value" value="4d">
          {options}
        </SelectField>
        <SelectField floatingLabelText="Disabled" value="2d" disabled>
          {options}
        </SelectField>
      </Example>
      <Example title="AutocompleteField">
        <AutocompleteField
          id="object-field"
          floatingLabelText="Object"
          value={object}
          onChange={setObject}
          dataSource={suggestions}
          style={{ width: 260 }}
        />
      </Example>
      <Example title="ColorField">
        <ColorField floatingLabelText="Background" color="140;192;132" alpha={0.8} onChange={() => {}} />
        <ColorField floatingLabelText="Without alpha" color="" disableAlpha onChange={() => {}} />
      </Example>
      <Example title="TextFieldWithButtonRow">
        <TextFieldWithButtonRow
          renderTextField={() => <TextField floatingLabelText="Code" fullWidth />}
          renderButton={(style) => <RaisedButton primary label="Redeem" style={style} />}
        />
      </Example>
      <Example title="InlineRenameInput">
        <div style={{ width: 200 }}>
          <InlineRenameInput initialValue="Enemy" onEndRenaming={() => {}} />
        </div>
      </Example>
    </>
  );
}
