/** The host of the projects' files: their versions as they were uploaded, and their resources. */
import { createHash, randomUUID } from 'node:crypto';
import type { RequestedResource } from '@editor/services/project';
import { mayReadProject } from '../api/projectAccess';
import { Refusal, refuse } from '../handlers';
import type { State } from '../state';
import type { HostedRequest } from './hosts';

const hostPath = '/files/project-resources';

export interface ProjectFilesState {
  /** By path on the host. */
  projectFiles: Map<string, { content: Buffer; type: string }>;
  /** Who may read the files of which project, by the token in the cookie or in the query. */
  fileTokens: Map<string, { userId: string; projectId: string }>;
  /** What may be uploaded, by the signature in the URL. */
  uploadPermits: Map<string, { path: string; resource?: RequestedResource }>;
}

export const seedProjectFiles = (): ProjectFilesState => ({
  projectFiles: new Map(),
  fileTokens: new Map(),
  uploadPermits: new Map(),
});

export const getVersionPath = (projectId: string, versionId: string): string =>
  `/${projectId}/versions/${versionId}.zip`;

/** Returns the path to upload to. */
export function permitUpload(state: State, path: string, resource?: RequestedResource): string {
  const signature = randomUUID();
  state.uploadPermits.set(signature, { path, ...(resource && { resource }) });
  return `${path}?signature=${signature}`;
}

/** As in "files upload version". */
export type FileCallName = `files ${'upload' | 'download'} ${'version' | 'resource'}`;

/** Each cookie is only sent for the files of its own project. */
function checkAccess({ request, url, state }: HostedRequest, projectId: string): void {
  const cookie = /(?:^|; )vn_resource=([^;]+)/.exec(request.headers.cookie ?? '')?.[1];
  const access = state.fileTokens.get(url.searchParams.get('vn_resource_token') ?? cookie ?? '');
  const project = state.projects.get(projectId);
  // Whoever isn't a collaborator any more may still have a token.
  const isAllowed =
    project && access?.projectId === projectId && mayReadProject(state, project, access.userId);
  if (!isAllowed) refuse(403);
}

const hash = (content: Buffer): string => createHash('sha512').update(content).digest('hex').slice(0, 64);

async function keepUpload({ url, state, readBody, request }: HostedRequest, path: string): Promise<void> {
  const content = await readBody();
  const signature = url.searchParams.get('signature') ?? '';
  const permit = state.uploadPermits.get(signature);
  if (permit?.path !== path) refuse(400, 'signature-mismatch');
  const { resource } = permit;
  if (resource && (resource.size !== content.length || resource.sha512TruncatedTo256 !== hash(content)))
    refuse(400, 'content-mismatch');
  const type = request.headers['content-type'] ?? 'application/octet-stream';
  state.projectFiles.set(path, { content, type });
}

export async function answerFileRequest(hosted: HostedRequest): Promise<void> {
  const { request, url, state, fail, send, sendJson } = hosted;
  const path = url.pathname.slice(hostPath.length);
  const [, projectId = '', folder] = path.split('/');
  const isUpload = request.method === 'POST';
  try {
    const call: FileCallName = `files ${isUpload ? 'upload' : 'download'} ${folder === 'versions' ? 'version' : 'resource'}`;
    if (fail(call)) return;
    checkAccess(hosted, projectId);
    if (isUpload) {
      await keepUpload(hosted, path);
      return send(200, 'text/plain', '');
    }
    const file = state.projectFiles.get(path) ?? refuse(404);
    send(200, file.type, file.content);
  } catch (error) {
    if (!(error instanceof Refusal)) throw error;
    sendJson(error.status, { code: error.code });
  }
}
