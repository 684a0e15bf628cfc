let answer: boolean | undefined;

function readRendererName(): string {
  const context = document.createElement('canvas').getContext('webgl');
  if (!context) return '';
  const info = context.getExtension('WEBGL_debug_renderer_info');
  const name: unknown = context.getParameter(info?.UNMASKED_RENDERER_WEBGL ?? context.RENDERER);
  context.getExtension('WEBGL_lose_context')?.loseContext();
  return typeof name === 'string' ? name : '';
}

/** Whether the processor draws what is the graphics card's. Found out once for the page. */
export function isRenderedBySoftware(): boolean {
  answer ??= /Basic Render Driver|SwiftShader|llvmpipe|softpipe|Software/i.test(readRendererName());
  return answer;
}
