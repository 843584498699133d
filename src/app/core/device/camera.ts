/** Lets the user take a photo or choose one of the phone; gives an address that the page can load. */
export async function pickPhoto(): Promise<string | undefined> {
  const { Camera, CameraResultType, CameraSource } = await import('@capacitor/camera');
  const photo = await Camera.getPhoto({
    quality: 70,
    width: 1000,
    correctOrientation: true,
    allowEditing: false,
    resultType: CameraResultType.Uri,
    source: CameraSource.Prompt,
  });
  return photo.webPath;
}
