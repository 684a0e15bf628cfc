interface FieldLook {
  margin?: 'none' | 'dense';
  floatingLabelText?: unknown;
}

/** Fields are filled boxes; those without margin are plain lines, for rows that are tight. */
export const getTextFieldVariantProps = ({ margin, floatingLabelText }: FieldLook) =>
  margin === 'none'
    ? ({ variant: 'standard', margin: 'none' } as const)
    : ({ variant: 'filled', margin: 'dense', size: 'small', hiddenLabel: !floatingLabelText } as const);
