/*
 * Puts a text field and a button side by side and works out the margins that bring the button
 * level with the input. The caller draws both, and has to apply the style given to renderButton.
 */
import type { CSSProperties, ReactNode } from 'react';
import { ResponsiveRowStack } from '../layout/ResponsiveRowStack';
import { useWindowSize } from '../window/useWindowSize';

interface TextFieldWithButtonRowProps {
  /** That of the text field. */
  margin?: 'none' | 'dense';
  noFloatingLabelText?: boolean;
  renderTextField: () => ReactNode;
  /** The style lines the button up with the input of the field. */
  renderButton: (style: CSSProperties) => ReactNode;
}

export function TextFieldWithButtonRow(props: TextFieldWithButtonRowProps) {
  const { isMobile, isLandscape } = useWindowSize();
  const isStacked = isMobile && !isLandscape;
  // Each pair holds the top margin with and without a label; an undefined margin takes the second
  // pair. A labeled field without margin gives 17, an unlabeled one 0.
  const [withLabel, withoutLabel] = props.margin === 'none' ? [17, 0] : [8, 6];
  const marginTop = props.noFloatingLabelText ? withoutLabel : withLabel;
  return (
    <ResponsiveRowStack alignItems="flex-start" expand noMargin noResponsiveLandscape>
      {props.renderTextField()}
      {props.renderButton({
        flexShrink: 0,
        marginTop: isStacked ? 0 : marginTop,
        marginLeft: isStacked ? 0 : 8,
      })}
    </ResponsiveRowStack>
  );
}
