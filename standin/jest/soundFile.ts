/** Stands for any sound of the app: the preset knows pictures only. */
module.exports = { uri: 'sound.wav' };
