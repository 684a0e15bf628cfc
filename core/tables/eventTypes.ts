/** The types of events, as projects store them. */
export const eventTypes = {
  standard: 'BuiltinCommonInstructions::Standard',
  else: 'BuiltinCommonInstructions::Else',
  while: 'BuiltinCommonInstructions::While',
  repeat: 'BuiltinCommonInstructions::Repeat',
  forEach: 'BuiltinCommonInstructions::ForEach',
  forEachChildVariable: 'BuiltinCommonInstructions::ForEachChildVariable',
  group: 'BuiltinCommonInstructions::Group',
  comment: 'BuiltinCommonInstructions::Comment',
  link: 'BuiltinCommonInstructions::Link',
  jsCode: 'BuiltinCommonInstructions::JsCode',
  /** Only used by generated code: never added to a sheet. */
  async: 'BuiltinAsync::Async',
} as const;
