const DENIED =
  'Kestrova is not allowed to use your camera or your photos. You can change this in the settings of your phone.';

/**
 * Lets the user take or choose a photo. Resolves to an address that the page can load; to nothing if
 * the user cancels. `explain` gets a message if the phone doesn't allow it: it asks only once.
 */
export async function pickPhoto(
  explain?: (message: string) => unknown,
): Promise<string | undefined> {
  const { Camera, CameraResultType, CameraSource } = await import('@capacitor/camera');
  // Browsers ask for permission themselves.
  await Camera.requestPermissions?.().catch(() => undefined);
  const photo = Camera.getPhoto({
    quality: 70,
    width: 1000,
    correctOrientation: true,
    allowEditing: false,
    resultType: CameraResultType.Uri,
    source: CameraSource.Prompt,
    // In a browser, use a file field that offers the camera.
    webUseInput: true,
  });
  return photo.then(
    ({ webPath }) => webPath,
    (error) => {
      console.log('No photo', error);
      if (/denied/i.test(`${error?.message}`)) explain?.(DENIED);
      return undefined;
    },
  );
}
