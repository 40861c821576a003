// The renderer asks for the browser's name when it is loaded, also where nothing is drawn.
globalThis.navigator ??= { userAgent: 'node' } as Navigator;
