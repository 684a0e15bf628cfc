import type { ComponentType } from 'react';
import { Buttons } from './sections/Buttons';
import { Choices } from './sections/Choices';
import { CompactFields } from './sections/CompactFields';
import { Dialogs } from './sections/Dialogs';
import { Display } from './sections/Display';
import { Fields } from './sections/Fields';
import { Lists } from './sections/Lists';
import { Media } from './sections/Media';
import { Panes } from './sections/Panes';
import { PopOut } from './sections/PopOut';
import { Progress } from './sections/Progress';
import { Search } from './sections/Search';
import { TextAndLayout } from './sections/TextAndLayout';
import { Trees } from './sections/Trees';

/** Every widget of the kit is in one of them. */
export const sections: Record<string, ComponentType> = {
  'text-and-layout': TextAndLayout,
  buttons: Buttons,
  fields: Fields,
  'compact-fields': CompactFields,
  choices: Choices,
  dialogs: Dialogs,
  lists: Lists,
  trees: Trees,
  panes: Panes,
  search: Search,
  display: Display,
  media: Media,
  'pop-out': PopOut,
  progress: Progress,
};
