/** Import it first: editor modules read `vn` while they load. */
import { vn as library } from '@runtime/testing/loadExtensions';

globalThis.vn = library;
