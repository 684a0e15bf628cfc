/** A loose look at the shape: whether an address exists only a message can tell. */
export const emailPattern = /^.+@.+$/;
