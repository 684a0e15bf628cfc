import { getHelpLink } from '@foundation/helpLinks';
import { TextWithLink } from '@ui/text/TextWithLink';

interface HelpTextProps {
  /** With the words of the link between <0> and </0>. */
  text: string;
  helpPath: string;
  align?: 'center';
}

/** A text that leads to a page of the documentation, where there is one. */
export const HelpText = ({ text, helpPath, align }: HelpTextProps) => (
  <TextWithLink noMargin id={text} href={getHelpLink(helpPath)} align={align} />
);
