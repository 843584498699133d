/** Whether only a picture was pasted. Copied cells also come with one, but they have a text, too. */
export const isPictureAlone = (pasted: DataTransfer | null): boolean =>
  !!pasted?.files.length && !pasted.types.some((type) => /^text\//.test(type));
