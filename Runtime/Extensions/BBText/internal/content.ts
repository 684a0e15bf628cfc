import { defaultFontFamily } from '@core/tables/defaultFont';

export const initialContent = {
  text: [
    '[b]bold[/b] [i]italic[/i] [size=15]smaller[/size] [font=times]times[/font] font',
    '[spacing=12]spaced out[/spacing]',
    '[outline=yellow]outlined[/outline] [shadow=red]DropShadow[/shadow] ',
  ].join('\n'),
  opacity: 255,
  fontSize: 20,
  visible: true,
  color: '0;0;0',
  /** The name of a font resource. */
  fontFamily: defaultFontFamily,
  align: 'left',
  verticalTextAlignment: 'top',
};

export type BBTextContent = typeof initialContent;
