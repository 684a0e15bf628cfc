import { msg } from '@foundation/i18n';
import { FlatButton } from '../../buttons/FlatButton';
import { IconButton } from '../../buttons/IconButton';
import { RaisedButton } from '../../buttons/RaisedButton';
import { TextButton } from '../../buttons/TextButton';
import { AddIcon, CloseIcon, DeleteIcon, SearchIcon } from '../../icons/icons';
import { Example } from '../Example';

const colors = ['success', 'danger', 'premium', 'ai'] as const;
const nothing = () => {};

export const Buttons = () => (
  <>
    <Example title="FlatButton">
      <FlatButton label="Cancel" onClick={nothing} />
      <FlatButton label="Primary" primary onClick={nothing} />
      <FlatButton label="Add" leftIcon={<AddIcon fontSize="small" />} onClick={nothing} />
      <FlatButton label="No background" noBackground onClick={nothing} />
      <FlatButton label="Disabled" disabled onClick={nothing} />
      {colors.map((color) => (
        <FlatButton key={color} label={color} color={color} onClick={nothing} />
      ))}
    </Example>
    <Example title="RaisedButton">
      <RaisedButton label="Default" onClick={nothing} />
      <RaisedButton label="Apply" primary onClick={nothing} />
      <RaisedButton label="Add" primary icon={<AddIcon fontSize="small" />} onClick={nothing} />
      <RaisedButton primary icon={<AddIcon fontSize="small" />} aria-label="Add" onClick={nothing} />
      <RaisedButton label="Disabled" primary disabled onClick={nothing} />
      {colors.map((color) => (
        <RaisedButton key={color} label={color} color={color} onClick={nothing} />
      ))}
    </Example>
    <Example title="Sizes">
      <FlatButton label="Medium" size="medium" onClick={nothing} />
      <FlatButton label="Large" size="large" onClick={nothing} />
      <RaisedButton label="Medium" size="medium" primary onClick={nothing} />
      <RaisedButton label="Large" size="large" primary onClick={nothing} />
    </Example>
    <Example title="TextButton">
      <TextButton label="Default" onClick={nothing} />
      <TextButton label="Primary" primary onClick={nothing} />
      <TextButton label="Secondary" secondary icon={<AddIcon fontSize="small" />} onClick={nothing} />
      <TextButton label="Disabled" disabled onClick={nothing} />
    </Example>
    <Example title="IconButton">
      <IconButton tooltip={msg('Search')} size="small">
        <SearchIcon fontSize="small" />
      </IconButton>
      <IconButton tooltip={msg('Delete')} acceleratorString="Delete" color="default">
        <DeleteIcon />
      </IconButton>
      <IconButton tooltip={msg('Selected')} selected size="small">
        <SearchIcon fontSize="small" />
      </IconButton>
      <IconButton tooltip={msg('Close')} disabled>
        <CloseIcon />
      </IconButton>
    </Example>
  </>
);
