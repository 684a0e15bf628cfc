export interface SerializationRequest {
  type: 'SERIALIZE_TO_JSON' | 'SERIALIZE_TO_JS_OBJECT';
  /** A binary snapshot of what is serialized. */
  binary: Uint8Array | ArrayBuffer;
  requestId: number;
  /** The worker loads the core library of the page's own build. */
  versionWithHash: string;
}

/** There is one for each request. */
export type SerializationReply =
  | { type: 'DONE'; requestId: number; result: unknown; duration: number }
  | { type: 'ERROR'; requestId: number; message: string };
