import type { ReactNode } from 'react';

interface FormProps {
  onSubmit: () => void;
  autoComplete?: string;
  name?: string;
  fullWidth?: boolean;
  children: ReactNode;
}

/** Lets Enter in any of its fields submit. The screen says what is wrong, as it does when its button is clicked. */
export const Form = ({ onSubmit, autoComplete = 'off', name, fullWidth, children }: FormProps) => (
  <form
    name={name}
    noValidate
    autoComplete={autoComplete}
    style={{ width: fullWidth ? '100%' : undefined }}
    onSubmit={(event) => {
      event.preventDefault();
      onSubmit();
    }}
  >
    {children}
    {/* Without it, Enter only works in forms of one field. */}
    <input type="submit" value="Submit" style={{ display: 'none' }} />
  </form>
);
