import { isIos, isNative } from './device'

/** Deletes the pictures that the camera and the album have left on the phone. A browser keeps none. */
export async function removeSavedFiles() {
  if (!isNative) return
  const { Directory, Filesystem } = await import('@capacitor/filesystem')
  const folders = isIos
    ? [{ directory: Directory.Temporary, path: '' }]
    : [
        { directory: Directory.External, path: 'Pictures' },
        { directory: Directory.Cache, path: '' },
      ]
  for (const { directory, path } of folders) {
    const { files } = await Filesystem.readdir({ directory, path }).catch(() => ({ files: [] }))
    const pictures = files.filter(({ type }) => type === 'file')
    await Promise.allSettled(
      pictures.map(({ name }) => Filesystem.deleteFile({ directory, path: `${path}/${name}` })),
    )
  }
}
