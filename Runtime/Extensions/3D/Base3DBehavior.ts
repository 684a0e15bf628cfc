import { registerCapability } from '@runtime/engine';

/** Its instructions are methods that every 3D object has by itself. */
registerCapability('Scene3D::Base3DBehavior');
