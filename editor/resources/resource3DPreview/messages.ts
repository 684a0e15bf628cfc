import type { DracoDecoderFiles } from '@foundation/files/dracoDecoder';

export type Resource3DPreviewRequest =
  | {
      type: 'INIT';
      /** Null when they can't be read: models with compressed meshes have no thumbnail then. */
      dracoDecoderFiles: DracoDecoderFiles | null;
    }
  | {
      type: 'RENDER_MODEL';
      /** The key of the request. */
      resourceUrl: string;
      /** A glTF file, binary or text. */
      resourceData: ArrayBuffer;
      /** The base URL of the model's relative references. */
      basePath: string;
    };

export type Resource3DPreviewReply =
  | { type: 'INIT'; success: boolean }
  /** The screenshot is the URL of an image, which the client revokes. */
  | { type: 'RENDER_COMPLETE'; resourceUrl: string; screenshot: string }
  | { type: 'RENDER_ERROR'; resourceUrl: string; error: string; originalEvent: string };
