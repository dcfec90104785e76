/** A short high beep and a low double one. */
export const scanSuccessSound = require('./media/success.wav') as number;
export const scanErrorSound = require('./media/error.wav') as number;
