/** The key-value store is a native module; in tests its own in-memory form serves. */
export const NitroModules = {
  createHybridObject(name: string): never {
    throw new Error(`No native object ${name} in tests`);
  },
};
