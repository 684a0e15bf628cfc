import { optionalRequire } from '@foundation/optionalRequire';

/** Why rendering is slower than it could be. */
export type GraphicsRenderingKind = 'software-rendering' | 'integrated-graphics-card';

const vendorsOfStrongCards = [0x10de, 0x1002];

/** Empty when the browser doesn't tell. */
function readRendererName(): string {
  try {
    const context = document.createElement('canvas').getContext('webgl');
    if (!context) return '';
    const info = context.getExtension('WEBGL_debug_renderer_info');
    const name: unknown = context.getParameter(info?.UNMASKED_RENDERER_WEBGL ?? context.RENDERER);
    context.getExtension('WEBGL_lose_context')?.loseContext();
    return typeof name === 'string' ? name : '';
  } catch {
    return '';
  }
}

/** Whether the computer has a discrete GPU. */
async function hasStrongCard(): Promise<boolean> {
  try {
    const vendors = await optionalRequire('system')?.promises.getGraphicsCardVendors();
    return !!vendors?.some((vendor) => vendorsOfStrongCards.includes(vendor));
  } catch (error) {
    console.warn('Unable to get the graphics cards information:', error);
    return false;
  }
}

async function findGraphicsRenderingKind(): Promise<GraphicsRenderingKind | null> {
  const rendererName = readRendererName();
  if (/Basic Render Driver|SwiftShader|llvmpipe|softpipe|Software/i.test(rendererName))
    return 'software-rendering';
  return /Intel/i.test(rendererName) && (await hasStrongCard()) ? 'integrated-graphics-card' : null;
}

let kind: Promise<GraphicsRenderingKind | null> | undefined;

/** Cached for the page. */
export function getGraphicsRenderingKind(): Promise<GraphicsRenderingKind | null> {
  kind ??= findGraphicsRenderingKind();
  return kind;
}
