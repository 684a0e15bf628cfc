import { type Context, useContext } from 'react';

/** Reads a context that has no useful default. */
export function useRequiredContext<Value>(context: Context<Value | null>): Value {
  const value = useContext(context);
  if (value === null) throw new Error('This component is rendered outside of a provider that it needs.');
  return value;
}
