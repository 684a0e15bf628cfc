/** A loose format check: only sending a message can tell whether an address exists. */
export const emailPattern = /^.+@.+$/;
