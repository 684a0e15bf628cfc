import './loadCore';

// A static import could be bundled into a chunk that runs before the core library is there.
void import('./page');
