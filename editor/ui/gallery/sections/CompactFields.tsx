/*
 * Shows the compact fields together in a narrow panel, 260 pixels wide, as they would stand in a
 * property panel. Fields with live state follow the controlled pattern: the value goes down, the
 * setter comes back as the change callback, and the next render shows the result. Others have a
 * fixed value and an empty callback, so their value does not change from here.
 */
import { useState } from 'react';
import { CompactBitmaskField } from '../../compactFields/CompactBitmaskField';
import { CompactColorField } from '../../compactFields/CompactColorField';
import { CompactSearchBar } from '../../compactFields/CompactSearchBar';
import { CompactSelectField } from '../../compactFields/CompactSelectField';
import { CompactSemiControlledTextField } from '../../compactFields/CompactSemiControlledTextField';
import { CompactTextAreaField } from '../../compactFields/CompactTextAreaField';
import { CompactTextField } from '../../compactFields/CompactTextField';
import { CompactToggleButtons } from '../../compactFields/CompactToggleButtons';
import { CompactToggleField } from '../../compactFields/CompactToggleField';
import { SelectOption } from '../../fields/SelectOption';
import { AddIcon, DeleteIcon, ImageIcon, SearchIcon, VisibilityIcon } from '../../icons/icons';
import { Surface } from '../../layout/Surface';
import { Example } from '../Example';

export function CompactFields() {
  // Kept as text even though the field has its number control turned on, because the value and the
  // change callback of this field both deal in strings.
  const [x, setX] = useState('120');
  // The field has commitOnBlur, so this state is meant to change when the field loses focus rather
  // than on each key. The error text is fixed and does not depend on the name.
  const [name, setName] = useState('Player');
  const [search, setSearch] = useState('');
  const [isVisible, setIsVisible] = useState(true);
  // One number holds all the layers, one bit each: 5 is 4 + 1, so bits 0 and 2 start out set.
  const [mask, setMask] = useState(5);
  // Holds a key of the tools object below. A value that is no key there would leave every button
  // inactive.
  const [tool, setTool] = useState('add');
  // The keys become the id and the tooltip of the buttons, and their order here is the order in
  // the row.
  const tools = { add: AddIcon, search: SearchIcon, delete: DeleteIcon };
  return (
    <Example title="As in a property panel">
      <Surface background="medium" style={{ display: 'grid', gap: 10, width: 260, padding: 12 }}>
        <CompactSearchBar value={search} onChange={setSearch} />
        <CompactTextField
          value={x}
          onChange={setX}
          leftIconTooltip="X"
          useLeftIconAsNumberControl
          renderLeftIcon={(className) => <ImageIcon className={className} />}
          renderEndAdornmentOnHover={(className) => <DeleteIcon className={className} />}
        />
        <CompactSemiControlledTextField
          value={name}
          onChange={setName}
          commitOnBlur
          errored
          errorText="This name is taken."
          leftIconTooltip="Name"
        />
        <CompactTextField value="Disabled" onChange={() => {}} disabled leftIconTooltip="Disabled" />
        <CompactSelectField
          value="2d"
          onChange={() => {}}
          leftIconTooltip="Dimension"
          renderOptionIcon={(className) => <ImageIcon className={className} />}
        >
          <SelectOption value="2d" label="2D" shouldNotTranslate />
          <SelectOption value="3d" label="3D" shouldNotTranslate />
        </CompactSelectField>
        <CompactColorField color="140;192;132" alpha={1} onChange={() => {}} placeholder="R;G;B" />
        <CompactTextAreaField
          label="Description"
          markdownDescription="Shown to **players**."
          value="A game about space."
          onChange={() => {}}
        />
        <CompactToggleField label="Visible" checked={isVisible} onCheck={setIsVisible} labelColor="primary" />
        <CompactToggleField label="Disabled" checked={false} onCheck={() => {}} disabled />
        <CompactToggleButtons
          expand
          buttons={Object.entries(tools).map(([id, Icon]) => ({
            id,
            tooltip: id,
            isActive: id === tool,
            // Storing one id makes the buttons exclusive: after a click on "search", the test id
            // === tool holds for that button alone. Clicking the active button again leaves it
            // active.
            onClick: () => setTool(id),
            // Icon has a capital letter because JSX would take a lowercase name for an HTML tag.
            renderIcon: (className) => <Icon className={className} />,
          }))}
        />
        <CompactToggleButtons
          buttons={[
            {
              id: 'eye',
              label: 'Show',
              tooltip: 'Show the grid',
              isActive: false,
              onClick: () => {},
              renderIcon: (className) => <VisibilityIcon className={className} />,
            },
          ]}
        />
        <CompactBitmaskField label="Layers" bitCount={16} value={mask} onChange={setMask} />
      </Surface>
    </Example>
  );
}
