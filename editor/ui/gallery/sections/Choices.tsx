/*
 * Draws examples of the controls for choosing, such as checkboxes, toggles, a slider, colour
 * pickers and chips, each group in a titled Example. Controls that should respond are tied to
 * three pieces of local state, while the rest get fixed props to show one look. A change goes from
 * a control's callback into that state, and the next render hands the new value back down.
 */
import { useState } from 'react';
import { Chip } from '../../chips/Chip';
import { StatusChip, StatusChipDot, type StatusTone } from '../../chips/StatusChip';
import { TagChips } from '../../chips/TagChips';
import { Checkbox } from '../../fields/Checkbox';
import { ColorPicker } from '../../fields/ColorPicker';
import { InlineCheckbox } from '../../fields/InlineCheckbox';
import { Slider } from '../../fields/Slider';
import { Toggle } from '../../fields/Toggle';
import { CheckIcon } from '../../icons/icons';
import { ShareLink } from '../../text/ShareLink';
import { Example } from '../Example';

/**
 * Each tone serves as the React key and the visible label too, so the entries must stay distinct.
 * Their order here is the order of the chips on screen.
 */
const tones: StatusTone[] = ['neutral', 'success', 'error', 'warning', 'info', 'progress'];

export function Choices() {
  // Shared by the first checkbox, the inline one and the two live toggles, so they move together.
  // The "Off" toggle shows the opposite and inverts again on the way back: with true it stands
  // off, and switching it on calls setChecked(false).
  const [checked, setChecked] = useState(true);
  const [value, setValue] = useState(30);
  // Removal filters by text into a new array, which lets React see the change: removing "space"
  // leaves "platformer" and "puzzle".
  const [tags, setTags] = useState(['platformer', 'space', 'puzzle']);
  return (
    <>
      <Example title="Checkbox">
        <Checkbox label="Checked" checked={checked} onCheck={(_event, isChecked) => setChecked(isChecked)} />
        <Checkbox label="With help" checked={false} tooltipOrHelperText="Needs a restart." />
        <Checkbox label="Disabled" checked disabled />
        <Checkbox label="Some" checked={false} indeterminate />
        <InlineCheckbox
          label="Inline"
          checked={checked}
          onCheck={(_event, isChecked) => setChecked(isChecked)}
        />
      </Example>
      <Example title="Toggle">
        <Toggle
          label="On"
          toggled={checked}
          onToggle={(_event, isOn) => setChecked(isOn)}
          labelPosition="right"
        />
        <Toggle label="Off" toggled={!checked} onToggle={(_event, isOn) => setChecked(!isOn)} />
        <Toggle label="Disabled" toggled disabled onToggle={() => {}} />
      </Example>
      <Example title="Slider">
        <div style={{ width: 240 }}>
          <Slider
            value={value}
            min={0}
            max={100}
            onChange={setValue}
            valueLabelDisplay="auto"
            aria-label="Volume"
          />
        </div>
      </Example>
      <Example title="ColorPicker">
        <ColorPicker color={{ r: 212, g: 100, b: 60 }} />
        <ColorPicker />
        <ColorPicker color={{ r: 212, g: 100, b: 60 }} size="compact" />
        <ColorPicker color={{ r: 212, g: 100, b: 60 }} disabled />
      </Example>
      <Example title="Chip and TagChips">
        <Chip label="Default" />
        <Chip label="Secondary" color="secondary" />
        <Chip label="Outlined" variant="outlined" icon={<CheckIcon />} />
        <TagChips tags={tags} onRemove={(tag) => setTags(tags.filter((other) => other !== tag))} />
      </Example>
      <Example title="StatusChip">
        {tones.map((tone) => (
          <StatusChip key={tone} tone={tone} label={tone} icon={<StatusChipDot />} />
        ))}
        <StatusChip tone="progress" label="Publishing" loading details="2 of 5" />
        <StatusChip tone="success" label="Small" size="small" icon={<StatusChipDot />} />
      </Example>
      <Example title="ShareLink">
        <div style={{ flex: 1, maxWidth: 500 }}>
          <ShareLink url="https://example.com/games/space-runner" withOpenButton />
        </div>
      </Example>
    </>
  );
}
