type WhenSet<Fields> = { [Key in keyof Fields]?: Exclude<Fields[Key], false | undefined> };

/** Keeps the fields that say something: summaries leave out `false`, empty texts and empty lists. */
export const whenSet = <Fields extends object>(fields: Fields): WhenSet<Fields> =>
  Object.fromEntries(
    Object.entries(fields).filter(([, value]) =>
      Array.isArray(value) ? value.length > 0 : value !== undefined && value !== false && value !== '',
    ),
  ) as WhenSet<Fields>;
