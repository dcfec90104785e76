/** Pictures shipped with the app, as the image loaders take them. */
export const missingPicture = require('./images/NO-PIC-BIG.png') as number;
export const loadingPicture = require('./images/loadingError.png') as number;
export const networkPicture = require('./images/network.png') as number;
export const noDataPicture = require('./images/no_data.png') as number;
